import MarkdownIt, { type Token } from 'markdown-it';
import cjkFriendly from 'markdown-it-cjk-friendly';

import { findEmoji } from '../emoji';
import { chatRules } from './rules';

export type Mark = 'emph' | 'strong' | 'del';

/** A piece of text that looks the same from its start to its end. */
export type Run =
  | { type: 'text' | 'emoji' | 'mention' | 'hashtag'; text: string; marks: Mark[] }
  | { type: 'code'; text: string }
  | { type: 'image'; text: string; src: string }
  | { type: 'edited'; isAfterWords: boolean };

export type Link = { type: 'link'; href: string; runs: Run[] };
export type Inline = Run | Link;

export type Align = 'left' | 'center' | 'right';
export type Cell = { align?: Align; isHead: boolean; content: Inline[] };

export type Block =
  | { type: 'paragraph'; content: Inline[] }
  | { type: 'heading'; level: number; content: Inline[] }
  | { type: 'code'; text: string }
  | { type: 'rule' }
  | { type: 'quote'; blocks: Block[] }
  | { type: 'list'; start?: number; items: Block[][] }
  | { type: 'table'; rows: Cell[][] };

// Beyond these, a text is no longer a message that somebody wrote, and shows as it stands.
const MAX_LENGTH = 20_000;
const MAX_PIECES = 2_000;
const MAX_DEPTH = 12;

/** A message that answers another begins with a link without words to it; that one shows as a card. */
export const QUOTED = /^\[\s*\]\([^)]*\)\s/;

/** A face such as ">_<" is no quote. */
const FACE = /^>[^\s>]{0,3}[<>]/;

const parser = new MarkdownIt({ html: false, linkify: false })
  .use(cjkFriendly)
  .use(chatRules)
  // "[Urgent]: tomorrow" would be a definition, and not be drawn at all.
  .disable('reference');

// A few signs can stand for a table of thousands of empty cells, each to be read by itself.
parser.core.ruler.after('block', 'limit', (state) => {
  if (state.tokens.length > MAX_PIECES) state.tokens = [];
});

/** An address as links have it: what the web allows in none is escaped, what is escaped already stays. */
export const encodeAddress = (address: string): string => parser.normalizeLink(address);

const MARKS: Record<string, Mark> = { em: 'emph', strong: 'strong', s: 'del' };

const readAttribute = (token: Token, name: string) => String(token.attrGet(name) ?? '');

/** Flat, however deep the marks stand in each other. */
function readInline(tokens: Token[] | null): Inline[] {
  const content: Inline[] = [];
  const marks: Mark[] = [];
  let runs: Inline[] = content;

  const addText = (text: string) => {
    const last = runs.at(-1);
    if (last?.type === 'text' && last.marks.join() === marks.join()) last.text += text;
    else if (text) runs.push({ type: 'text', text, marks: [...marks] });
  };

  for (const token of tokens ?? []) {
    const mark = MARKS[token.tag];
    if (mark && token.nesting) {
      if (token.nesting > 0) marks.push(mark);
      else marks.splice(marks.lastIndexOf(mark), 1);
      continue;
    }
    switch (token.type) {
      case 'link_open': {
        const link: Link = { type: 'link', href: readAttribute(token, 'href'), runs: [] };
        content.push(link);
        runs = link.runs;
        break;
      }
      case 'link_close':
        runs = content;
        break;
      case 'emoji':
      case 'mention':
      case 'hashtag':
        runs.push({ type: token.type, text: token.content, marks: [...marks] });
        break;
      case 'code_inline':
        runs.push({ type: 'code', text: token.content });
        break;
      case 'image':
        runs.push({ type: 'image', text: token.content, src: readAttribute(token, 'src') });
        break;
      case 'softbreak':
      case 'hardbreak':
        addText('\n');
        break;
      default:
        addText(token.content);
    }
  }
  return content;
}

function readAlign(token: Token): Align | undefined {
  const style = readAttribute(token, 'style');
  return (['left', 'center', 'right'] as const).find((align) => style.endsWith(align));
}

/** Answers nothing for what is too deep or too much to draw. */
function readBlocks(tokens: Token[]): Block[] | undefined {
  const document: Block[] = [];
  const open: Block[][] = [document];
  const lists: Extract<Block, { type: 'list' }>[] = [];
  let pieces = 0;
  let rows: Cell[][] = [];
  let inlineOf: (content: Inline[]) => void = () => {};

  for (const token of tokens) {
    const blocks = open.at(-1) ?? document;
    pieces += 1 + (token.children?.length ?? 0);
    if (pieces > MAX_PIECES || open.length > MAX_DEPTH) return undefined;

    switch (token.type) {
      case 'paragraph_open':
        inlineOf = (content) => blocks.push({ type: 'paragraph', content });
        break;
      case 'heading_open':
        inlineOf = (content) => blocks.push({ type: 'heading', level: Number(token.tag.slice(1)), content });
        break;
      case 'inline':
        inlineOf(readInline(token.children));
        break;
      case 'fence':
      case 'code_block':
        blocks.push({ type: 'code', text: token.content.replace(/\n$/, '') });
        break;
      case 'hr':
        blocks.push({ type: 'rule' });
        break;
      case 'blockquote_open': {
        const inside: Block[] = [];
        blocks.push({ type: 'quote', blocks: inside });
        open.push(inside);
        break;
      }
      case 'bullet_list_open':
      case 'ordered_list_open': {
        const start = token.type === 'ordered_list_open' ? Number(token.attrGet('start') ?? 1) : undefined;
        const list = { type: 'list' as const, start, items: [] };
        blocks.push(list);
        lists.push(list);
        break;
      }
      case 'list_item_open': {
        const item: Block[] = [];
        lists.at(-1)?.items.push(item);
        open.push(item);
        break;
      }
      case 'list_item_close':
      case 'blockquote_close':
        open.pop();
        break;
      case 'bullet_list_close':
      case 'ordered_list_close':
        lists.pop();
        break;
      case 'table_open':
        rows = [];
        blocks.push({ type: 'table', rows });
        break;
      case 'tr_open':
        rows.push([]);
        break;
      case 'th_open':
      case 'td_open': {
        const isHead = token.type === 'th_open';
        inlineOf = (content) => rows.at(-1)?.push({ align: readAlign(token), isHead, content });
        break;
      }
    }
  }
  return document;
}

const plain = (text: string): Block[] => [
  { type: 'paragraph', content: [{ type: 'text', text, marks: [] }] },
];

const isFilled = (runs: Inline[]): boolean =>
  runs.some((run) => {
    if (run.type === 'link') return !!run.href || isFilled(run.runs);
    if (run.type === 'image') return !!run.src;
    return run.type !== 'edited' && !!run.text.trim();
  });

/** Whether there is anything to see but lines and marks. */
const hasContent = (blocks: Block[]): boolean =>
  blocks.some((block) => {
    switch (block.type) {
      case 'rule':
        return false;
      case 'code':
        return !!block.text.trim();
      case 'quote':
        return hasContent(block.blocks);
      case 'list':
        return block.items.some(hasContent);
      case 'table':
        return block.rows.flat().some(({ content }) => isFilled(content));
      default:
        return isFilled(block.content);
    }
  });

/** What a message's text is made of. Markup of the web is text like any other. */
export function parseMarkdown(msg: string): Block[] {
  const text = msg.replace(QUOTED, '').trim();
  if (!text) return [];
  const blocks =
    text.length <= MAX_LENGTH ? readBlocks(parser.parse(text.replace(FACE, '\\$&'), {})) : undefined;
  // "---" or "****" alone is what somebody wanted to say.
  return blocks && hasContent(blocks) ? blocks : plain(text);
}

const asWritten = (name: string) => name;

const readWords = (content: Inline[], nameOf: (written: string) => string): string =>
  content
    .map((run) => {
      if (run.type === 'link') return readWords(run.runs, nameOf);
      if (run.type === 'edited') return '';
      if (run.type === 'emoji') return findEmoji(run.text) ?? `:${run.text}:`;
      if (run.type === 'mention') return `@${nameOf(run.text)}`;
      return run.type === 'hashtag' ? `#${run.text}` : run.text;
    })
    .join('');

/** The words of one line of text, without its marks. Of mere pictures without a label, their addresses. */
export function parseWords(line: string, nameOf = asWritten): string {
  const content = readInline(parser.parseInline(line, {})[0]?.children ?? null);
  const words = readWords(content, nameOf).trim();
  if (words) return words;
  const runs = content.flatMap((run) => (run.type === 'link' ? run.runs : run));
  return runs.flatMap((run) => (run.type === 'image' && /^https?:/i.test(run.src) ? run.src : [])).join(' ');
}
