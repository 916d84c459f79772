import { carriesLogin, loginQuery } from '@/platform/loginInAddress';
import { readAddress } from '@/platform/readAddress';

/** What a server's pages and files have in common. Others may stand below the same host. */
export function homeOf(server: string): { origin: string; folder: string } | undefined {
  const address = readAddress(server);
  return address && { origin: address.origin, folder: address.pathname.replace(/\/*$/, '/') };
}

/** Some web servers take an encoded "/" for a real one, which an address then leaves its folder by. */
const LEADS_OUT = /(?:\/|%2f|%5c)(?:\.|%2e){2}(?:\/|%2f|%5c|$)/i;

/** Whether what a server issued may go to an address. Nothing else decides it. */
export function belongsTo(server: string, address: string): boolean {
  const [home, target] = [homeOf(server), readAddress(address)];
  if (!home || !target || !/^https?:$/.test(target.protocol) || home.origin !== target.origin) return false;
  const { pathname } = target;
  return home.folder === '/' || (`${pathname}/`.startsWith(home.folder) && !LEADS_OUT.test(pathname));
}

export const basicAuthHeader = (basicAuth?: string | null): Record<string, string> =>
  basicAuth ? { Authorization: `Basic ${basicAuth}` } : {};

/** Stands for itself, as in "100%.pdf". */
const LONE_PERCENT = /%(?![0-9a-f]{2})/gi;
const WHOLE = /^(?:https?:|data:image\/(?:png|jpe?g|gif|webp)[;,])/i;

/**
 * Whether it stands for itself: a page or file of the web, or a picture that an app sends within its message. iPhones draw
 * some other addresses themselves, and the app ends at "thumbhash:/".
 */
export const isWholeAddress = (url: string) => WHOLE.test(url);

/**
 * The address of a file or picture as a view can load it. Views send no login headers, so the login travels in
 * the query, to the user's own server only.
 */
export function formatAttachmentUrl(
  url: string,
  userId: string | undefined,
  token: string | undefined,
  server: string,
): string {
  const address = readAddress(isWholeAddress(url) ? url : `${server}/${url.replace(/^\//, '')}`);
  if (!address) return url;
  address.pathname = address.pathname.replace(LONE_PERCENT, '%25');
  if (userId && token && belongsTo(server, address.href) && !carriesLogin(address.search)) {
    const login = loginQuery(userId, token);
    address.search = address.search ? `${address.search}&${login}` : login;
  }
  return address.href;
}
