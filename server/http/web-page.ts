import { Reply } from '../calls/reply';

/** A page of text in the colours that the reader's system has. */
export const webPage = (title: string, body: string) =>
  new Reply(
    200,
    { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-cache' },
    `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
:root { color-scheme: light dark; --text: #1f2329; --soft: #646a73; --line: #e5e6eb; --back: #fff; --accent: #08a14e; }
@media (prefers-color-scheme: dark) {
  :root { --text: #e8eaed; --soft: #9aa0a6; --line: #2f3336; --back: #16181a; --accent: #3ecf7f; }
}
body { margin: 0 auto; max-width: 40rem; padding: 24px 20px 48px; background: var(--back); color: var(--text);
  font: 16px/1.8 -apple-system, "PingFang SC", "Noto Sans CJK SC", "Microsoft YaHei", sans-serif; }
h1 { margin: 0 0 4px; font-size: 24px; line-height: 1.4; }
.note { margin: 0 0 24px; padding-bottom: 20px; border-bottom: 1px solid var(--line); color: var(--soft); font-size: 14px; }
h2 { margin: 28px 0 6px; font-size: 17px; }
h2::before { content: ""; display: inline-block; width: 4px; height: 1em; margin-inline-end: 10px;
  border-radius: 2px; background: var(--accent); vertical-align: -0.12em; }
p { margin: 0; }
</style>
</head>
<body>
<h1>${title}</h1>
${body}
</body>
</html>`,
  );
