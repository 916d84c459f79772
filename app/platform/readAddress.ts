import { toASCII } from 'punycode.js';

const FOREIGN = /[^\0-\x7f]/;
/** They take no room, and a browser leaves them out. */
const UNSEEN = /[\u00ad\u034f\u180b-\u180d\u200b\u2060\ufe00-\ufe0f\ufeff]/g;
/** Some signs are others in disguise, such as "／". */
const NOT_IN_HOSTS = /[\0- "#%/:<>?@[\\\]^`{|}\x7f]/;

/**
 * Reads an address as a browser does, or answers nothing for what is none. The URL of phones leaves a host as it is
 * written: "chаt.example" with a Cyrillic letter would look like another, and one server would seem to be two.
 */
export function readAddress(text: string): URL | undefined {
  try {
    const address = new URL(text);
    if (!FOREIGN.test(address.hostname)) return address;
    const host = address.hostname.replace(UNSEEN, '').normalize('NFKC').toLowerCase();
    if (NOT_IN_HOSTS.test(host)) return undefined;
    address.hostname = toASCII(host);
    return address;
  } catch {
    return undefined;
  }
}
