import { findRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import { isCurrent, type ServerContext } from '@/sync/context';
import { type NewFileMessage, sendFileMessage } from '@/sync/uploads';

/** Sends a file that the user has let go. The room shows how that goes, unless it could not even begin. */
export async function sendFile(context: ServerContext, message: NewFileMessage): Promise<void> {
  const { rid, file } = message;
  const { name, path } = file;
  try {
    const outcome = await sendFileMessage(context, message);
    // Whoever has lost the room meanwhile doesn't see it there. It waits for their return.
    const isUnseen = outcome === 'failed' && !(await findRecord(context.database.get('subscriptions'), rid));
    if (isUnseen && isCurrent(context)) showErrorAlert(name, i18n.t('Error_uploading'));
  } catch (error) {
    logError(error);
    showErrorAlert(name, i18n.t('Error_uploading'));
    await files.remove(path).catch(logError);
  }
}
