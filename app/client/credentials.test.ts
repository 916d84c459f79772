/*
 * Checks which addresses count as the server's own and how the address of an attachment is
 * completed. The two belong together: formatAttachmentUrl puts the login into the query, and an
 * address outside the server must not get it. Most cases are addresses that resemble the server's
 * but lead elsewhere once they are parsed.
 */
import { belongsTo, formatAttachmentUrl } from './credentials';

const SERVER = 'https://chat.example.com';

test.each([
  ['https://chat.example.com/file-upload/a.png', true],
  ['https://chat.example.com:443', true],
  ['https://chat.example.com.evil.example/a', false],
  ['https://chat.example.com@evil.example/a', false],
  ['https://chat.example.com:8443/a', false],
  ['http://chat.example.com/a', false],
  ['blob:https://chat.example.com/1', false],
  ['/a', false],
])('%s belongs to the server: %s', (address, expected) => {
  expect(belongsTo(SERVER, address)).toBe(expected);
});

// The path has to match in whole segments and in case, so /team2 and /Team are outside. Dots count
// after they are resolved, also where dots, slashes or backslashes are percent-encoded.
test.each([
  ['https://host.example/team', true],
  ['https://host.example/team/file-upload/a.png', true],
  ['https://host.example/other/../team/a', true],
  ['https://host.example/team//a', true],
  ['https://host.example/', false],
  ['https://host.example/other/a', false],
  ['https://host.example/team2/a', false],
  ['https://host.example/Team/a', false],
  ['https://host.example/team/../other/a', false],
  ['https://host.example/team/%2e%2E/other/a', false],
  ['https://host.example/team/..%2Fother/a', false],
  ['https://host.example/team/a%5c%2e.%5c..%5cother', false],
])('%s belongs to the server below a path: %s', (address, expected) => {
  expect(belongsTo('https://host.example/team', address)).toBe(expected);
});

test('a host is the same however it is written, and another for a letter that only looks the same', () => {
  expect(belongsTo('https://聊天.example', 'https://xn--rss932g.example/a')).toBe(true);
  expect(belongsTo('https://ｃｈａｔ.example', 'https://CHAT.example/a')).toBe(true);
  // One letter comes from another script and only looks like the Latin one, so the host is a
  // different one.
  expect(belongsTo('https://chat.example', 'https://chаt.example/a')).toBe(false);
});

/**
 * The plus of the token "t+1" is encoded, since a bare one in a query is read as a space.
 */
const LOGIN = 'zn_uid=me&zn_token=t%2B1';

test.each([
  ['/file-upload/1/年 报.pdf', `${SERVER}/file-upload/1/%E5%B9%B4%20%E6%8A%A5.pdf?${LOGIN}`],
  ['/file-upload/1/a%20b.pdf', `${SERVER}/file-upload/1/a%20b.pdf?${LOGIN}`],
  ['/file-upload/1/100%.pdf', `${SERVER}/file-upload/1/100%25.pdf?${LOGIN}`],
  ['/file-upload/1/a%2520b.txt', `${SERVER}/file-upload/1/a%2520b.txt?${LOGIN}`],
  [`${SERVER}/a.png`, `${SERVER}/a.png?${LOGIN}`],
  [`${SERVER}/a.png?size=2#x`, `${SERVER}/a.png?size=2&${LOGIN}#x`],
  [`${SERVER}/a.png?zn_uid=you&zn_token=other`, `${SERVER}/a.png?zn_uid=you&zn_token=other`],
  // Put behind the server's address as they are, these would name another host.
  ['.evil.example/a.png', `${SERVER}/.evil.example/a.png?${LOGIN}`],
  ['@evil.example/a.png', `${SERVER}/@evil.example/a.png?${LOGIN}`],
  ['https://cdn.example/a.png', 'https://cdn.example/a.png'],
  ['HTTP://cdn.example/a.png', 'http://cdn.example/a.png'],
  ['data:image/png;base64,iVBORw0KGgo=', 'data:image/png;base64,iVBORw0KGgo='],
  ['thumbhash:/', `${SERVER}/thumbhash:/?${LOGIN}`],
])('%s is loaded from %s', (url, expected) => {
  // Existing escapes stay, while a lone percent sign becomes %25. The login goes before the
  // fragment, and an address that already has one keeps it.
  expect(formatAttachmentUrl(url, 'me', 't+1', SERVER)).toBe(expected);
});

test('a server below a path gets its own files with the login, its neighbour none', () => {
  const load = (url: string) => formatAttachmentUrl(url, 'me', 't+1', 'https://host.example/team');
  expect(load('/file-upload/1/a.png')).toBe(`https://host.example/team/file-upload/1/a.png?${LOGIN}`);
  // Resolved from below /team, this climbs to /other: the same host, but outside the server, so no
  // login is added.
  expect(load('../other/a.png')).toBe('https://host.example/other/a.png');
  expect(load('https://host.example/other/a.png')).toBe('https://host.example/other/a.png');
});
