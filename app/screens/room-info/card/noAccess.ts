import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { showFailure } from '@/lib/showFailure';
import { refusalId } from '@/platform/refusal';

export const NO_ACCESS = '您无权访问该私人项目组';

/** Whether the server keeps a room closed to the user. */
export const isClosed = (error: unknown) => refusalId(error) === 'not-allowed';

/** Tells why a room could not be opened. */
export const tellRefusal = (error: unknown) =>
  isClosed(error) ? showErrorAlert(NO_ACCESS, i18n.t('Oops')) : showFailure(error);
