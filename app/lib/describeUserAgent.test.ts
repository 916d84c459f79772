/*
 * Feeds typical browser descriptions through the rules and expects a system and a browser with
 * versions, or undefined where no rule matches.
 */
import { describeUserAgent } from './describeUserAgent';

const WEBKIT = 'AppleWebKit/537.36 (KHTML, like Gecko)';

// The order of the rules decides: the first row also names Chrome and Safari, the iPhone "Mac OS
// X", and Android "Linux".
it.each([
  [
    `(Windows NT 10.0; Win64; x64) ${WEBKIT} Chrome/126.0.0.0 Safari/537.36 Edg/126.1`,
    'Windows 10.0',
    'Edge 126.1',
  ],
  [
    `(iPhone; CPU iPhone OS 17_4 like Mac OS X) ${WEBKIT} Version/17.4 Mobile/15E148 Safari/604.1`,
    'iOS 17.4',
    'Safari 17.4',
  ],
  [
    `(Linux; Android 14; V2) ${WEBKIT} Chrome/116.0 Mobile MicroMessenger/8.0.49`,
    'Android 14',
    'WeChat 8.0.49',
  ],
  [
    '(Macintosh; Intel Mac OS X 10.15; rv:127.0) Gecko/20100101 Firefox/127.0',
    'Mac OS 10.15',
    'Firefox 127.0',
  ],
  ['something else', undefined, undefined],
])('%s', (userAgent, os, browser) => {
  expect(describeUserAgent(`Mozilla/5.0 ${userAgent}`)).toEqual({ os, browser });
});
