/*
 * Tests `download` of the phone's cache over a mocked file system: in what form an address is
 * handed on, and what a failed download rejects with.
 */
import { File } from 'expo-file-system';

import { mediaCache } from './mediaCache';

jest.mock('expo-file-system', () => ({ File: { downloadFileAsync: jest.fn() } }));
// With `exists: false`, `load` can't answer with a finished file, so each case gets as far as the
// download.
jest.mock('./fileLocation', () => ({ MEDIA: 'media', makeFolder() {}, fileAt: () => ({ exists: false }) }));

test('Android can read every address, whatever the server has written', async () => {
  jest.mocked(File.downloadFileAsync).mockRejectedValue(new Error());
  // The brackets of the host stay and those behind it are encoded; `%20` isn't encoded twice,
  // since `%` is none of the replaced signs. The rejection is swallowed because only the address
  // counts here.
  await mediaCache.download('https://[::1]:3000/files/[1]a|b%20c.pdf?d={e}', {}).catch(() => {});
  const [address] = jest.mocked(File.downloadFileAsync).mock.lastCall!;
  expect(address).toBe('https://[::1]:3000/files/%5B1%5Da%7Cb%20c.pdf?d=%7Be%7D');
});

test.each([
  ['Unable to download a file: response has status: 404', { status: 404 }],
  ['Unable to download a file: response has status 404', { status: 404 }],
  [
    'Unable to download a file: The Internet connection appears to be offline.',
    { textKey: 'Network_failed' },
  ],
])('a phone tells a missing file from a missing network: %s', async (message, expected) => {
  jest.mocked(File.downloadFileAsync).mockRejectedValue(new Error(message));
  await expect(mediaCache.download('https://a.example/clip.mp4', {})).rejects.toMatchObject(expected);
});
