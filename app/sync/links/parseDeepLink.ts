/*
 * Turns an address into link parameters: a known prefix is cut off, then the rest is read either
 * as a form with a query or as a conference path. What fits neither, or can't be decoded, gives
 * undefined.
 */
import { CONFERENCE_LINK_HOST, DEEP_LINK_REDIRECT_PREFIX } from '@/platform/buildSettings';
import type { LinkParams } from '@/store/types';

const PREFIXES = ['zentrel://', DEEP_LINK_REDIRECT_PREFIX];
const FORM = /^(?:room|auth|invite)\?/;

/** Throws for what no address can hold. */
function parseQuery(query: string): Record<string, string> {
  const pieces = query.replace(/^[?#]/, '').split('&');
  return Object.fromEntries(
    pieces.map((piece) => {
      const [key = '', value = ''] = piece.split('=');
      // Plus signs become spaces before decoding, so that an encoded one, %2B, survives as a plus.
      return [key, decodeURIComponent(value.replace(/\+/g, ' '))];
    }),
  );
}

function findConference(address: string): string | undefined {
  const place = address.replace(/^https:\/\//, '');
  const start = `${CONFERENCE_LINK_HOST}/`;
  // An address that ends at the slash gives an empty path, which parseDeepLink takes for no link.
  return place.startsWith(start) ? place.slice(start.length).trim() : undefined;
}

/** What a link to the app asks for; nothing for any other address. */
export function parseDeepLink(url: string | null | undefined): LinkParams | undefined {
  if (!url) return undefined;
  const prefix = PREFIXES.find((known) => url.startsWith(known)) ?? '';
  const address = url.slice(prefix.length);
  if (FORM.test(address)) {
    const query = address.replace(FORM, '').trim();
    try {
      return query ? parseQuery(query) : undefined;
    } catch {
      return undefined;
    }
  }
  const path = findConference(address);
  return path ? { path, isCall: true } : undefined;
}
