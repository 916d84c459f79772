import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { refusalStatus } from '@/platform/refusal';
import { isCurrent, type ServerContext } from '@/sync/context';
import { fetchSingleMessage } from '@/sync/messages';

/** A reply that can't be sent only bears a mark. Where its thread is gone, no further try would help, and this tells so. */
export async function explainRefusedReply(context: ServerContext, tmid: string) {
  try {
    await fetchSingleMessage(context, tmid);
  } catch (error) {
    logError(error);
    const status = refusalStatus(error);
    if (isCurrent(context) && (status === 400 || status === 404)) {
      showErrorAlert(i18n.t('Thread_gone'), i18n.t('Oops'));
    }
  }
}
