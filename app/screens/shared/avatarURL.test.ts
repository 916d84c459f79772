import { avatarURL } from './avatarURL';

const server = 'https://chat.example';
const user = { id: 'me', token: 'secret' };
const restricted = { user, blockUnauthenticatedAccess: true };
const login = 'zn_uid=me&zn_token=secret';

it.each<[string, Omit<Parameters<typeof avatarURL>[0], 'server'>, string]>([
  ['a person', { text: 'alice' }, '/avatar/alice?format=png&size=25'],
  ['a version', { text: 'alice', size: 40, avatarETag: '7' }, '/avatar/alice?format=png&size=40&etag=7'],
  ['an open server', { text: 'alice', user }, '/avatar/alice?format=png&size=25'],
  ['a restricted one', { text: 'alice', ...restricted }, `/avatar/alice?format=png&size=25&${login}`],
  ['a room', { type: 'c', text: 'news', rid: 'r1' }, '/avatar/room/r1?format=png&size=25'],
  [
    'a room on an old server',
    { type: 'c', text: 'news', rid: 'r1', serverVersion: '3.5.0' },
    '/avatar/@news?format=png&size=25',
  ],
  ['a path', { avatar: '/avatar/bot#1', ...restricted }, `/avatar/bot%231?format=png&size=25&${login}`],
  ['a name cut through an emoji', { text: 'a\ud83d' }, '/avatar/a%EF%BF%BD?format=png&size=25'],
  ['a name that would lead elsewhere', { text: '../a?b#c' }, '/avatar/..%2Fa%3Fb%23c?format=png&size=25'],
])('addresses the picture of %s', (_, options, path) => {
  expect(avatarURL({ server, ...options })).toBe(server + path);
});

it('gives no login to other servers', () => {
  const avatar = 'https://elsewhere.example/a.png';
  expect(avatarURL({ server, avatar, avatarETag: '7', ...restricted })).toBe(avatar);
  expect(avatarURL({ server, avatar: '//elsewhere.example/a.png', ...restricted })).toMatch(
    /^https:\/\/chat\.example\//,
  );
});
