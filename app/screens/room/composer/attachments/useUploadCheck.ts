import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { canUploadFile } from '@/lib/canUploadFile';
import { logError } from '@/lib/log';
import { files } from '@/platform/files';
import type { KeptFile } from '@/platform/files.types';
import { useAppSelector } from '@/store';

/** What is taken, chosen or spoken here may be no larger, whatever the server allows. */
const MAX_SIZE = 3_000_000;

/** For videos recorded in a room, whose first ten seconds take more: the next screen tells what the server allows. */
export const ANY_SIZE = -1;

/** Tells why a file may not be sent, if so. */
export function useFindRefusal() {
  const allowList = useAppSelector((state) => state.settings.FileUpload_MediaTypeWhiteList);
  return (file: KeptFile, maxSize = MAX_SIZE) =>
    canUploadFile(file, allowList as string | undefined, maxSize).error;
}

/** Leaves out the files that may not be sent, and says why. */
export function useUploadCheck() {
  const findRefusal = useFindRefusal();
  return (chosen: KeptFile[], maxSize?: number): KeptFile[] => {
    const refusals = chosen.map((file) => findRefusal(file, maxSize));
    const complaint = refusals.find(Boolean);
    if (complaint) showErrorAlert(i18n.t(complaint), i18n.t('Error_uploading'));
    chosen.forEach((file, index) => refusals[index] && files.remove(file.path).catch(logError));
    return chosen.filter((_, index) => !refusals[index]);
  };
}
