import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import type { ServerContext } from '@/sync/context';
import { type NewFileMessage, sendFileMessage } from '@/sync/uploads';

/** Sends a file that the user has let go. The room shows how that goes, unless it could not even begin. */
export async function sendFile(context: ServerContext, message: NewFileMessage): Promise<void> {
  const { name, path } = message.file;
  try {
    await sendFileMessage(context, message);
  } catch (error) {
    logError(error);
    showErrorAlert(name, i18n.t('Error_uploading'));
    await files.remove(path).catch(logError);
  }
}
