import { completeUrl } from './serverAddress';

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
])('"%s" names the server %s', (typed, completed) => {
  expect(completeUrl(typed)).toBe(completed);
});
