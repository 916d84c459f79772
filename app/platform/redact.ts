const HIDDEN = '[hidden]';
const MAX_TEXT = 1000;
const MAX_FRAMES = 30;
const MAX_DEPTH = 4;

/** Fields with such a name hold a credential or what somebody wrote. */
const SECRET_NAME =
  /token|passw|passcode|secret|credential|authori[sz]ation|cookie|session|resume|otp|apikey|privatekey|publickey|email|phone|^(auth|key|code|msg|message|text|body|content|description|attachments)$/i;

const ADDRESS = /\b([a-z][a-z0-9+.-]*:\/\/)([^\s"'<>()]+)/gi;
const FRAME = /^\s*at .|^[^@]*@\S+:\d+$/;
const POSITION = /(:\d+){1,2}$/;
const LOGIN_HEADER = /\b(Bearer|Basic)\s+[\w.~+/=-]+/gi;
const NAMED_SECRET =
  /\b([\w-]*(?:token|passw(?:or)?d|passcode|secret|authorization|resume))(["']?\s*[:=]\s*)("[^"]*"|'[^']*'|[^\s,;&}]+)/gi;
/** Login tokens and keys are long runs without a blank; names in code rarely are and hold no digit. */
const LONG_RUN = /\b(?=[\w-]*\d)[\w-]{32,}\b/g;

/** Of an address, only where it leads is kept: no user, no query, no fragment. */
function redactAddress(_address: string, scheme: string, rest: string): string {
  const position = POSITION.exec(rest)?.[0] ?? '';
  const place = rest.slice(0, rest.length - position.length).replace(/[?#].*$/, '');
  const end = place.includes('/') ? place.indexOf('/') : place.length;
  const host = place.slice(0, end);
  return scheme + host.slice(host.lastIndexOf('@') + 1) + place.slice(end) + position;
}

export function redactText(text: string): string {
  return text
    .replace(ADDRESS, redactAddress)
    .replace(LOGIN_HEADER, `$1 ${HIDDEN}`)
    .replace(NAMED_SECRET, `$1$2${HIDDEN}`)
    .replace(LONG_RUN, HIDDEN)
    .slice(0, MAX_TEXT);
}

/** Keeps only the lines that name a place in the code: the others repeat the message. */
export function redactStack(stack: string, message: string): string {
  return stack
    .replace(message, () => '')
    .split('\n')
    .filter((line) => FRAME.test(line))
    .slice(0, MAX_FRAMES)
    .join('\n')
    .replace(ADDRESS, redactAddress);
}

/** A copy for a report: secrets and people's words hidden by field name, other texts by their look. */
export function redact(value: unknown, depth = 0): unknown {
  if (typeof value === 'string') return redactText(value);
  if (typeof value !== 'object' || value === null) return typeof value === 'function' ? undefined : value;
  if (depth === MAX_DEPTH) return HIDDEN;
  if (Array.isArray(value)) return value.map((item) => redact(item, depth + 1));
  return redactFields(value, depth);
}

export function redactFields(record: object, depth = 0): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      SECRET_NAME.test(name) ? HIDDEN : redact(value, depth + 1),
    ]),
  );
}
