/*
 * Checks that a login is found in an address, in HTML and in several lines, and that the rest
 * stays as it was without it.
 */
import { carriesLogin, loginQuery, withoutLogin } from './loginInAddress';

/**
 * The token becomes `t%2B%221`, so its quote can't end the match too early.
 */
const login = loginQuery('me', 't+"1');

test.each([
  [`https://a.example/a.png?${login}`, 'https://a.example/a.png'],
  [`https://a.example/a.png?size=2&${login}#x`, 'https://a.example/a.png?size=2#x'],
  [
    `<img src="/a?size=2&amp;${login.replace('&', '&amp;')}" alt="a&amp;b">`,
    '<img src="/a?size=2" alt="a&amp;b">',
  ],
  [`/a?${login}\r\n/b?${login}`, '/a\r\n/b'],
])('%s holds a login, and then none', (text, expected) => {
  expect(carriesLogin(text)).toBe(true);
  expect(withoutLogin(text)).toBe(expected);
  expect(carriesLogin(expected)).toBe(false);
});
