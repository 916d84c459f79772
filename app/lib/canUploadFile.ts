import i18n from '@/i18n';

import { formatSize } from './formatSize';

type FileToSend = { path?: string | null; size?: number; type?: string | null };

/** `error` is the key of the text that says why not. */
export type UploadCheck = {
  success: boolean;
  error?: 'error-file-too-large' | 'error-invalid-file-type';
};

/**
 * Whether a file may be sent. `allowList` holds types such as "image/png" or "image/*", separated by commas; none at all
 * or "*" allows all. A `maxSize` of -1 sets no limit.
 */
export function canUploadFile(
  file: FileToSend | undefined,
  allowList?: string | null,
  maxSize?: number | null,
): UploadCheck {
  if (!file?.path) return { success: true };
  if (typeof maxSize === 'number' && maxSize > -1 && (file.size ?? 0) > maxSize) {
    return { success: false, error: 'error-file-too-large' };
  }
  const allowed = (allowList ?? '').split(',').flatMap((entry) => entry.trim() || []);
  if (allowed.length === 0 || (allowed.length === 1 && allowed[0] === '*')) return { success: true };
  const { type } = file;
  const isAllowed = !!type && (allowed.includes(type) || allowed.includes(type.replace(/\/.*$/s, '/*')));
  return isAllowed ? { success: true } : { success: false, error: 'error-invalid-file-type' };
}

/** Why a file may not be sent, in the user's words. */
export const uploadRefusalText = (error: NonNullable<UploadCheck['error']>, maxSize?: number) =>
  error === 'error-file-too-large' ? i18n.t('File_limit', { size: formatSize(maxSize) }) : i18n.t(error);
