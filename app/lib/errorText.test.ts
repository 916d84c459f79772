import { Cancelled } from './cancelled';
import { errorText } from './errorText';

const FAILED = '网络异常';

test.each([
  [
    'a REST refusal with a known id',
    { status: 400, data: { errorType: 'error-invalid-email-address' } },
    '无效的电子邮件地址',
  ],
  [
    'a REST refusal in words',
    { status: 400, data: { error: 'Name is taken [error-name-taken]' } },
    'Name is taken',
  ],
  ["a proxy's error page", { status: 502, data: '<html>Bad gateway</html>' }, FAILED],
  ['a reply without words', { status: 500, data: {} }, FAILED],
  ["the operator's refusal", { code: 400, msg: '验证码错误' }, '验证码错误'],
  ["a method's refusal", { error: 403, reason: 'Not allowed', message: 'Not allowed [403]' }, 'Not allowed'],
  ['an error of the app', new Error('请求超时'), '请求超时'],
  ['an error that names an address', new Error('网络异常https://chat.example.com/api'), FAILED],
  ['an error of the system', new TypeError('Failed to fetch'), FAILED],
  ['nothing at all', undefined, FAILED],
  ['what the user cancelled', new Cancelled(), undefined],
])('says of %s what a user understands', (_, error, text) => {
  expect(errorText(error)).toBe(text);
});
