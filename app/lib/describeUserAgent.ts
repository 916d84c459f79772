type Rule = [name: string, pattern: RegExp];

// In this order: most browsers also name those that they want to be taken for, and phones their relatives.
const SYSTEMS: Rule[] = [
  ['HarmonyOS', /(?:HarmonyOS|OpenHarmony)[ /]?([\d.]*)/],
  ['iOS', /(?:iPhone|iPad|iPod).*? OS ([\d_]+)/],
  ['Android', /Android ?([\d.]*)/],
  ['Windows', /Windows NT ([\d.]+)/],
  ['Mac OS', /Mac OS X ([\d_.]+)/],
  ['Chrome OS', /CrOS \S+ ([\d.]+)/],
  ['Linux', /Linux()/],
];
const BROWSERS: Rule[] = [
  ['WeChat', /MicroMessenger\/([\d.]+)/],
  ['QQBrowser', /M?QQBrowser\/([\d.]+)/],
  ['UCBrowser', /UC ?Browser\/([\d.]+)/],
  ['Edge', /Edg(?:e|A|iOS)?\/([\d.]+)/],
  ['Opera', /(?:OPR|Opera)\/([\d.]+)/],
  ['Firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /Version\/([\d.]+).*Safari/],
];

function find(rules: Rule[], userAgent: string): string | undefined {
  for (const [name, pattern] of rules) {
    const version = pattern.exec(userAgent)?.[1];
    if (version !== undefined) return `${name} ${version.replaceAll('_', '.')}`.trim();
  }
  return undefined;
}

/** The system and the browser, with their versions, as a browser's own description tells them. */
export const describeUserAgent = (userAgent = '') => ({
  os: find(SYSTEMS, userAgent),
  browser: find(BROWSERS, userAgent),
});
