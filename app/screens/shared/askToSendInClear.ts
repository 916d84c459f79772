import i18n, { type TextKey } from '@/i18n';
import { askFirst } from '@/lib/alert';

/** To be asked before the server is given what was written for an encrypted room. */
export const askToSendInClear = (what: TextKey) =>
  askFirst({ title: i18n.t(what), message: i18n.t('Sent_in_clear'), confirmationText: i18n.t('Send') });
