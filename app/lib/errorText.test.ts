/*
 * Passes errors of many origins through `errorText` and compares the exact words: refusals of REST
 * calls and methods, the operator's own failures, network trouble, plain faults and a
 * cancellation. The expected texts are Chinese, so they hold only while that is the app's
 * language.
 */
import i18n from '@/i18n';
import { networkFailure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';

import { Cancelled } from './cancelled';
import { errorText } from './errorText';

const NO_NETWORK = '网络异常';
/**
 * The fallback for whatever yields no text of its own, from an unknown error id to `undefined`.
 */
const NOT_DONE = '操作没有完成，请稍后再试';
const TOO_MANY = '操作太频繁，请稍后再试';

// The rows follow the order in which a reason is sought. Chinese words from the server win as they
// are. Otherwise the error id is translated, and a single word counts as an id: "unauthorized"
// becomes "error-unauthorized", which is known here as "error-not-authorized". Foreign words
// without a translation are quoted after a Chinese introduction, unless the status is 500 or more.
// Quoted names don't make a text Chinese, so "'早班' exists" is translated by its id.
test.each([
  [
    'a REST refusal with a known id',
    new Refusal({ status: 400, data: { errorType: 'error-invalid-email-address' } }),
    '无效的电子邮件地址',
  ],
  [
    'a REST refusal in words',
    new Refusal({ status: 400, data: { error: 'Name is taken [error-name-taken]' } }),
    '操作没有完成：Name is taken',
  ],
  [
    'a fault inside the server',
    new Refusal({ status: 500, data: { error: 'Internal server error' } }),
    NOT_DONE,
  ],
  ['a single word', new Refusal({ status: 403, data: { error: 'unauthorized' } }), '未获授权'],
  [
    'an id that is known by another name',
    new Refusal({ status: 400, data: { error: 'No such message [error-message-not-found]' } }),
    '消息已被删除',
  ],
  ['a bare id', new Refusal({ status: 400, data: { error: 'not-allowed' } }), '不允许'],
  [
    'a bare id without a text',
    new Refusal({ status: 400, data: { error: 'room-not-on-that-team' } }),
    NOT_DONE,
  ],
  ['an unknown id in brackets', new Refusal({ status: 400, data: { error: '[error-odd]' } }), NOT_DONE],
  ["a proxy's error page", new Refusal({ status: 502, data: {} }), '服务器繁忙，请稍后再试'],
  ['what a proxy finds too large', new Refusal({ status: 413, data: {} }), '文件太大'],
  ['a reply without words', new Refusal({ status: 500, data: {} }), NOT_DONE],
  ['a refusal without a reply', new Refusal({ status: 500 }), NOT_DONE],
  ['too many requests without words', new Refusal({ status: 429, data: {} }), TOO_MANY],
  [
    'too many requests in English',
    new Refusal({ status: 400, data: { error: 'Please slow down. [error-too-many-requests]' } }),
    TOO_MANY,
  ],
  [
    'too many requests with the time to wait',
    new Refusal({ error: 'error-too-many-requests', details: { seconds: 42 } }),
    '错误，请求太频繁。请慢一点，再次尝试之前，必须等待42秒.',
  ],
  [
    'English words around a Chinese name',
    new Refusal({
      error: 'error-duplicate-channel-name',
      reason: "'早班' exists",
      details: { channel_name: '早班' },
    }),
    i18n.t('error-duplicate-channel-name', { channel_name: '早班' }),
  ],
  ["the operator's refusal", new Refusal({ code: 400, msg: '验证码错误' }), '验证码错误'],
  [
    "a method's refusal",
    new Refusal({ error: 403, reason: 'Not allowed', message: 'Not allowed [403]' }),
    '操作没有完成：Not allowed',
  ],
  [
    'a fault inside a method',
    new Refusal({ error: 500, reason: 'Internal server error', message: 'Internal server error [500]' }),
    NOT_DONE,
  ],
  ["an operator's request that took too long", new Error('请求超时'), '请求超时'],
  ['an error that names an address', new Error('网络异常https://chat.example.com/api'), NO_NETWORK],
  ['an address out of reach', networkFailure(new TypeError('Failed to fetch')), NO_NETWORK],
  ['a fault of ours', new TypeError('x is not a function'), NOT_DONE],
  ['nothing at all', undefined, NOT_DONE],
  ['what the user cancelled', new Cancelled(), undefined],
])('says of %s what a user understands', (_, error, text) => {
  // `toBe` with undefined matters for the cancelled case: it must give no text at all, not even
  // the fallback.
  expect(errorText(error)).toBe(text);
});
