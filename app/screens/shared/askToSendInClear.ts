import i18n, { type TextKey } from '@/i18n';
import { askFirst } from '@/lib/alert';
import type { ServerContext } from '@/sync/context';
import { isEncryptedNow } from '@/sync/rooms/heardNow';

/** To be asked before the server is given what was written for an encrypted room. */
export const askToSendInClear = (what: TextKey) =>
  askFirst({ title: i18n.t(what), message: i18n.t('Sent_in_clear'), confirmationText: i18n.t('Send') });

/** Files are not encrypted, and what is written to them goes along: whether the user agrees, where the room is encrypted by now. */
export const mayCaptionBeRead = async (context: ServerContext, rid: string) =>
  !(await isEncryptedNow(context, rid)) || askToSendInClear('Captions_not_encrypted');
