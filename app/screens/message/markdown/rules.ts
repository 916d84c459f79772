import type { MarkdownIt, StateInline } from 'markdown-it';

import { findEmoji, SHORT_NAME } from '../emoji';

// Each pattern is tried at one place only, and none can take longer than the text it reads.
const EMOJI = new RegExp(SHORT_NAME.source, 'uy');
const NAME = /[@#]([\p{L}\p{N}_][\p{L}\p{N}_.-]*)/uy;
// In scripts that are written without blanks, such as Chinese, the next word would pass for a part of it.
const LETTERS = '\\p{sc=Latin}\\p{sc=Greek}\\p{sc=Cyrillic}\\p{sc=Arabic}\\p{sc=Hebrew}\\u0300-\\u036f';
const IN_ADDRESS = `[\\w${LETTERS}.~:/?#@!$&'()*+,;=%-]`;
// Brackets belong to it in pairs: one that only closes is that of the label around it.
const ADDRESS = new RegExp(`://(?:${IN_ADDRESS}|\\[${IN_ADDRESS}*\\])+`, 'uy');
const LABELLED_ADDRESS = /<(https?:\/\/[^|<>\n]+)\|([^>\n]{1,1000})>/iy;
const NO_MARK = /\d\*(?=\d)|[\^=<>.;+-]_+(?=[\^=<>.;+-])/y;

const matchAt = (pattern: RegExp, { src, pos }: StateInline) => {
  pattern.lastIndex = pos;
  return pattern.exec(src);
};

/** Signs at an address's end that belong to the sentence around it. */
function trimAddress(address: string): string {
  let end = address.length;
  let open = address.split('(').length - address.split(')').length;
  for (; end > 0; end -= 1) {
    const last = address.charAt(end - 1);
    if (last === ')' && open < 0) open += 1;
    else if (!'.,:;!?\'"*_~۔'.includes(last)) break;
  }
  return address.slice(0, end);
}

function pushLink(state: StateInline, href: string, label: () => void) {
  state.push('link_open', 'a', 1).attrSet('href', href);
  label();
  state.push('link_close', 'a', -1);
}

/** An address that stands in the text as it is. Its scheme has been read as text by the time of its colon. */
function address(state: StateInline, isSilent: boolean): boolean {
  if (state.linkLevel > 0) return false;
  const scheme = /(?:^|[^a-z\d])(https?)$/i.exec(state.src.slice(Math.max(0, state.pos - 6), state.pos))?.[1];
  const rest = scheme && matchAt(ADDRESS, state);
  if (!rest) return false;
  const written = trimAddress(rest[0]);
  if (written.length <= '://'.length) return false;
  if (!isSilent) {
    if (!state.pending.endsWith(scheme)) return false;
    state.pending = state.pending.slice(0, -scheme.length);
    const whole = scheme + written;
    pushLink(state, state.md.normalizeLink(whole), () => {
      state.push('text', '', 0).content = whole;
    });
  }
  state.pos += written.length;
  return true;
}

/** The server's own way to write a link: `<address|label>`. */
function labelledAddress(state: StateInline, isSilent: boolean): boolean {
  const found = state.linkLevel === 0 && matchAt(LABELLED_ADDRESS, state);
  if (!found) return false;
  const [written, href = '', label = ''] = found;
  const end = state.pos + written.length;
  if (!isSilent) {
    const max = state.posMax;
    state.pos = end - 1 - label.length;
    state.posMax = end - 1;
    pushLink(state, state.md.normalizeLink(href.trim()), () => {
      state.linkLevel += 1;
      state.md.inline.tokenize(state);
      state.linkLevel -= 1;
    });
    state.posMax = max;
  }
  state.pos = end;
  return true;
}

function emoji(state: StateInline, isSilent: boolean): boolean {
  const found = matchAt(EMOJI, state);
  if (!found?.[1]) return false;
  // A time, such as 12:30:45.
  if (/^\d+$/.test(found[1]) && !findEmoji(found[1])) return false;
  if (!isSilent) state.push('emoji', '', 0).content = found[1];
  state.pos += found[0].length;
  return true;
}

/** "@name" and "#name", but no mail address and no "C#". */
function named(state: StateInline, isSilent: boolean): boolean {
  const sign = state.src.charAt(state.pos);
  if ((sign !== '@' && sign !== '#') || /[\w.+@#-]/.test(state.src.charAt(state.pos - 1))) return false;
  const found = matchAt(NAME, state);
  if (!found?.[1]) return false;
  if (!isSilent) state.push(sign === '@' ? 'mention' : 'hashtag', '', 0).content = found[1];
  state.pos += found[0].length;
  return true;
}

/** "30*20*10" is a size and "^_^" a face, and none of it leans. */
function noMark(state: StateInline, isSilent: boolean): boolean {
  if (!state.pos) return false;
  NO_MARK.lastIndex = state.pos - 1;
  const signs = NO_MARK.exec(state.src)?.[0].slice(1);
  if (!signs) return false;
  if (!isSilent) state.pending += signs;
  state.pos += signs.length;
  return true;
}

/** What a chat writes beyond plain markdown. */
export function chatRules({ inline: { ruler } }: MarkdownIt) {
  ruler.before('escape', 'address', address);
  ruler.before('escape', 'emoji', emoji);
  ruler.before('escape', 'named', named);
  ruler.before('emphasis', 'no_mark', noMark);
  ruler.before('autolink', 'labelled_address', labelledAddress);
}
