/** @jest-environment node */
import { guardLogin } from './guardLogin';
import { mediaCache } from './mediaCache.web';
import { mediaElsewhere } from './mediaElsewhere';

jest.mock('./guardLogin');
// Nothing is ever found in the store, so `load` has to go on to `fetch`.
jest.mock('./blobStore', () => ({ blobStore: { load: async () => undefined, removeAll: async () => {} } }));

const ADDRESS = 'https://chat.example/file-upload/1/clip.mp4';
const from = `${ADDRESS}?zn_uid=me&zn_token=secret`;

/** A page may not read the file; of its address alone it hears this. */
const refuse = (answer: object) =>
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (_, { redirect } = {}) => {
    // `load` fetches without `redirect` and fails; `note` then asks again with `manual` and gets
    // the answer that the test chose.
    if (redirect === 'manual') return answer as Response;
    throw new TypeError('Failed to fetch');
  });

test('a file that the server keeps where no page may read it is left to the browser, until the logout', async () => {
  refuse({ type: 'opaqueredirect' });
  const path = await mediaCache.download(ADDRESS, {}, { from });
  // The path is made from `ADDRESS`, not from `from`; the login is only in the address noted under
  // that path.
  expect(path).not.toContain('secret');
  expect(mediaElsewhere.find(path)).toBe(from);
  expect(guardLogin).toHaveBeenCalled();
  await mediaCache.clear();
  expect(mediaElsewhere.find(path)).toBeUndefined();
});

test('a file that only a broken line kept away has failed', async () => {
  // Any type but `opaqueredirect` makes `note` answer false, so `load` throws the network failure.
  refuse({ type: 'basic' });
  await expect(mediaCache.download(ADDRESS, {}, { from })).rejects.toMatchObject({
    textKey: 'Network_failed',
  });
});
