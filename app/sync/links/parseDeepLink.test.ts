/*
 * Pins which addresses count as links into the app and what they yield: the parameters of a query,
 * or a conference path marked as a call.
 */
import { parseDeepLink } from './parseDeepLink';

const link = (query: string) => parseDeepLink(`zentrel://room?${query}`);

it.each([
  ['zentrel://room?host=a.example&rid=r1', { host: 'a.example', rid: 'r1' }],
  ['https://go.halvora.example/room?host=a.example&rid=r1', { host: 'a.example', rid: 'r1' }],
  ['zentrel://invite?path=invite%2Fx7', { path: 'invite/x7' }],
  ['zentrel://meet.halvora.example/Office1', { path: 'Office1', isCall: true }],
  ['https://meet.halvora.example/Office1?jwt=a', { path: 'Office1?jwt=a', isCall: true }],
])('reads %s', (url, params) => {
  expect(parseDeepLink(url)).toEqual(params);
});

// A prefix counts only at the very start, and the conference host only with its slash, so
// lookalike hosts and links nested in a query give nothing. A stray percent sign makes decoding
// throw, which ends as undefined too.
it.each([
  null,
  '',
  'zentrel://',
  'zentrel://room?',
  'zentrel://room? ',
  'https://meet.halvora.example/',
  'https://meet.halvora.example.evil.example/Office1',
  'https://other.example/room?host=a.example',
  'https://other.example/?next=zentrel://room?host=a.example',
  'zentrel://room?path=100%',
])('finds no link in %j', (url) => {
  expect(parseDeepLink(url)).toBeUndefined();
});

it('reads the values of a query as forms write them', () => {
  expect(link('path=group%2F%E8%AF%BB+%E4%B9%A6&token=a=b&isCall&rid=1&rid=2')).toEqual({
    path: 'group/读 书',
    token: 'a',
    isCall: '',
    rid: '2',
  });
});
