/*
 * Reads each address twice, with the URL of phones and then with Node's, which follows the
 * browsers' standard. Both names are the same function: it looks up the global URL at each call,
 * so swapping that is enough.
 */
import { URL as BrowserURL } from 'node:url';

import { readAddress, readAddress as readInBrowser } from './readAddress';

// Tests run with the URL of phones.
const PhoneURL = globalThis.URL;
// Also runs after a failed row, which would otherwise leave Node's URL to the next one.
afterEach(() => void (globalThis.URL = PhoneURL));

// The full-width slash becomes a plain "/" when normalized, which no host may contain, so that row
// answers undefined.
test.each([
  ['https://CHAT.example/A', 'https://chat.example/A'],
  ['https://chаt.example', 'https://xn--cht-7cd.example/'],
  ['https://ch%D0%B0t.example', 'https://xn--cht-7cd.example/'],
  ['https://СНАТ.example:8443/团队', 'https://xn--80azlg.example:8443/%E5%9B%A2%E9%98%9F'],
  ['https://聊天。中国', 'https://xn--rss932g.xn--fiqs8s/'],
  ['https://ｃｈａｔ．example', 'https://chat.example/'],
  ['https://ch\u200bat.example', 'https://chat.example/'],
  ['https://xn--cht-7cd.example.', 'https://xn--cht-7cd.example./'],
  ['https://real.example@chаt.example', 'https://real.example@xn--cht-7cd.example/'],
  ['https://real.example／.evil.example', undefined],
  ['https://real.example＠evil.example', undefined],
  ['http://[::FFFF:1.2.3.4]:80/a', 'http://[::ffff:102:304]/a'],
  ['/a', undefined],
])('phones and browsers alike read %s as %s', (text, expected) => {
  expect(readAddress(text)?.href).toBe(expected);
  globalThis.URL = BrowserURL as typeof URL;
  expect(readInBrowser(text)?.href).toBe(expected);
});
