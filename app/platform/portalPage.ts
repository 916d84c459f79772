const PAGE = /^\s*(<!doctype html|<html)/i;
const LONGEST_BEGINNING = 300;

/** What may well begin like a page, being one or telling of one. */
const MAY_BE_PAGE = /\.(x?html?|txt|md|xml|svg|json|css|[a-z]?[jt]sx?|php|py|vue)$/i;

/**
 * Whether a network that wants a login of its own has answered in the server's place: with a page where the address names a file
 * that is none.
 */
export function isPortalPage(address: string, content: Uint8Array): boolean {
  const path = address.replace(/[?#].*$/, '');
  if (!/\.\w{1,5}$/.test(path) || MAY_BE_PAGE.test(path)) return false;
  return PAGE.test(String.fromCharCode(...content.subarray(0, LONGEST_BEGINNING)));
}
