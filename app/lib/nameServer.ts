import { readAddress } from '@/platform/readAddress';

/**
 * A server's address as it may be shown to whoever decides whether to trust it: the host as the network knows it, since
 * letters of another script can look like those of a well-known name, and the path, which may hold a server of its own.
 */
export function nameServer(server: string): string {
  const address = readAddress(server);
  return address ? address.host + address.pathname.replace(/\/+$/, '') : '';
}
