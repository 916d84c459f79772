import { PreferenceStore } from '@/lib/preferenceStore';

import { basicAuth, completeUrl } from './serverAddress';

test.each([
  ['https://chat.example.com', 'https://chat.example.com'],
  ['chat.example.com', 'https://chat.example.com'],
  ['chat.example.com/', 'https://chat.example.com'],
  [' chat .example.com ', 'https://chat.example.com'],
  ['chat.example.com:8443', 'https://chat.example.com:8443'],
  ['http://127.0.0.1:3000', 'http://127.0.0.1:3000'],
  ['localhost:3000', 'http://localhost:3000'],
  ['acme', 'https://acme.halvora.example'],
  ['ab', 'ab'],
  ['my-localhost', 'my-localhost'],
  ['https://me:secret@chat.example.com/path?x=1', 'https://chat.example.com'],
  ['me:s@cret@chat.example.com:8443/', 'https://chat.example.com:8443'],
])('"%s" names the server %s', (typed, completed) => {
  expect(completeUrl(typed)).toBe(completed);
});

test('credentials typed inside an address are kept for that server, and only when there are some', async () => {
  const store = jest.spyOn(PreferenceStore, 'setStringAsync').mockResolvedValue();
  await basicAuth('https://a.example.com', 'a.example.com');
  expect(store).not.toHaveBeenCalled();

  await basicAuth('https://a.example.com', 'me:密码@a.example.com');
  const encoded = Buffer.from('me:密码').toString('base64');
  expect(store.mock.calls).toEqual([['BASIC_AUTH_KEY-https://a.example.com', encoded]]);
});
