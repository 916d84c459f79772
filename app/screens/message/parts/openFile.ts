import { formatAttachmentUrl } from '@/client/credentials';
import { openLink } from '@/navigation/openLink';

import type { OpenFile } from './openFile.types';

/** In the browser of the phone, which has to bring the login. */
export const openFile: OpenFile = ({ link, user, baseUrl, theme }) =>
  openLink(formatAttachmentUrl(link, user.id, user.token, baseUrl), theme);
