/*
 * Checks each file against an allow list and a size limit, and expects either bare success or the
 * key of the one reason that stopped it.
 */
import { canUploadFile } from './canUploadFile';

const LARGE = 'error-file-too-large';
const FOREIGN = 'error-invalid-file-type';

it.each([
  [{ type: 'image/png', size: 3_000_000 }, 'image/*', 3_000_000, undefined],
  [{ type: 'image/png', size: 3_000_001 }, 'video/*', 3_000_000, LARGE],
  [{ type: 'image/png', size: 1 }, '', 0, LARGE],
  [{ type: 'image/png', size: 9e9 }, null, -1, undefined],
  [{ type: 'image/png', size: 9e9 }, '*', undefined, undefined],
  [{ type: 'image/png' }, ' * ', 1, undefined],
  [{ type: 'video/mp4' }, 'image/*', -1, FOREIGN],
  [{ type: 'video/mp4' }, 'image/*, video/mp4 ,', -1, undefined],
  [{ type: 'audio/ogg' }, 'image/*, audio/*', -1, undefined],
  [{ type: 'image/png' }, '*/*', -1, FOREIGN],
  [{ type: 'imagery/png' }, 'image/*', -1, FOREIGN],
  [{}, 'image/*', -1, FOREIGN],
  [{ path: '', type: 'video/mp4' }, 'image/*', -1, undefined],
])('%j, allowed %j up to %j: %s', (file, allowList, maxSize, error) => {
  // The default path matters, because a file without one passes at once; the last row empties it
  // to show that.
  const result = canUploadFile({ path: 'kept/1', ...file }, allowList, maxSize);
  expect(result).toEqual(error ? { success: false, error } : { success: true });
});
