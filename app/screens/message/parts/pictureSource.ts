import { belongsTo, formatAttachmentUrl } from '@/client/credentials';
import { getContext } from '@/sync/context';

import type { MessageContextValue } from '../MessageContext';

/** The address of a file that isn't the user's own server's. */
export function addressElsewhere(url: string, baseUrl: string): string | undefined {
  const address = formatAttachmentUrl(url, undefined, undefined, baseUrl);
  return belongsTo(baseUrl, address) ? undefined : address;
}

/** What to load for a picture that the server names by its address or by its path. */
export function pictureSource(url: string, { user, baseUrl }: Pick<MessageContextValue, 'user' | 'baseUrl'>) {
  const uri = formatAttachmentUrl(url, user.id, user.token, baseUrl);
  const headers = getContext()?.client.headersFor(uri);
  // In a browser, headers would make the picture a request of ours in place of the page's own, cached one.
  return headers && Object.keys(headers).length > 0 ? { uri, headers } : { uri };
}
