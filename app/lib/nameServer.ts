import { readAddress } from '@/platform/readAddress';

/**
 * A server's address in the one way in which the network knows it, and in which it may be shown to whoever decides
 * whether to trust it: letters of another script can look like those of a well-known name. Empty for what is no address.
 */
export function plainAddress(server: string): string {
  const address = readAddress(server);
  return address ? `${address.protocol}//${address.host}${address.pathname.replace(/\/+$/, '')}` : '';
}

/** The same without its scheme, for a sentence or a heading. Several servers of one host differ in the path. */
export const nameServer = (server: string) => plainAddress(server).replace(/^https?:\/\//, '');

/** Whether two addresses are of one server. People type them in their own way, such as with a capital. */
export const isSameServer = (one: string, other: string) =>
  one === other || (!!one && plainAddress(one) === plainAddress(other));
