/*
 * Drives the login failure watcher through a real store and compares the alerts it raises with the
 * expected texts. Each case dispatches a request first, which starts the task that waits, and then
 * the failure which that task takes; a failure without a waiting request would go unheard. The
 * store is new for each case, but the alert spy is shared by them all, so each test clears its
 * calls before it begins.
 */
import { Cancelled } from '@/lib/cancelled';
import * as alerts from '@/platform/alert';
import { networkFailure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';
import { connectFailure } from '@/store/actions/connect';
import { loginFailure, loginRequest } from '@/store/actions/login';
import { createStore } from '@/store/createStore';

import { loginFailureWatcher } from './loginFailureWatcher';

const showAlert = jest.spyOn(alerts, 'showAlert').mockReturnValue(0);
function startStore() {
  const { store, watch } = createStore();
  watch(loginFailureWatcher);
  return store;
}

const OVERLOADED = '服务器繁忙，请稍后再试';
const BUSY = '操作太频繁，请稍后再试';
const WRONG = '认证失败！请再试一次';

// Each row gives an error and the messages expected after two failed attempts with it. Two equal
// texts mean one alert per attempt, neither swallowed as a repetition nor doubled; the empty list
// belongs to the cancelled login, where the watcher returns before it looks for a text.
test.each([
  [
    'a refusal',
    new Refusal({ status: 401, data: { error: 'Unauthorized', message: 'Unauthorized' } }),
    [WRONG, WRONG],
  ],
  [
    'an account that waits for its activation',
    new Refusal({ status: 401, data: { status: 'error', message: 'User is not activated' } }),
    ['该用户尚未激活', '该用户尚未激活'],
  ],
  ['a busy server', new Refusal({ status: 429, data: { success: false } }), [BUSY, BUSY]],
  ["a proxy's error page", new Refusal({ status: 502, data: {} }), [OVERLOADED, OVERLOADED]],
  ['a server out of reach', networkFailure('Failed to fetch'), ['网络异常', '网络异常']],
  ['a refused code', new Refusal({ code: 400, msg: '验证码错误' }), ['验证码错误', '验证码错误']],
  ['a login that the user called off', new Cancelled(), []],
])('%s is told as often as it should be', (_, error, messages) => {
  showAlert.mockClear();
  const store = startStore();
  store.dispatch(loginRequest({ user: 'demo', password: 'wrong' }));
  store.dispatch(loginFailure(error));
  // The first task ended with its failure. Only a new request starts another one to take the
  // second.
  store.dispatch(loginRequest({ user: 'demo', password: 'wrong' }));
  store.dispatch(loginFailure(error));
  expect(showAlert.mock.calls.map(([alert]) => alert.message)).toEqual(messages);
});

test('whoever waits for an approval is not sent to another login, which would be refused too', () => {
  showAlert.mockClear();
  const store = startStore();
  // The fourth argument of the request becomes its refusal: a text replaces the usual message, and
  // null silences an unauthorized answer. An inactive account overrides both, so the two rounds
  // give the same alert.
  for (const refusal of ['请返回登录页面，直接登录', null]) {
    store.dispatch(loginRequest({ user: 'ming', password: 'secret' }, undefined, undefined, refusal));
    store.dispatch(loginFailure(new Refusal({ status: 401, data: { message: 'User is not activated' } })));
  }
  expect(showAlert.mock.calls.map(([alert]) => alert.message)).toEqual(['该用户尚未激活', '该用户尚未激活']);
});

test('who closes the window of another service without signing in is told nothing, but of a lost network', () => {
  showAlert.mockClear();
  const store = startStore();
  // Null silences only the first error, which is an unauthorized answer. The lost network is none,
  // so it goes on to the usual text and leaves one message out of two failures.
  for (const error of [
    new Refusal({ status: 401, data: { error: 'Unauthorized', message: 'Unauthorized' } }),
    networkFailure('Failed to fetch'),
  ]) {
    store.dispatch(loginRequest({ external: {} }, false, true, null));
    store.dispatch(loginFailure(error));
  }
  expect(showAlert.mock.calls.map(([alert]) => alert.message)).toEqual(['网络异常']);
});

test('a login that waits in vain for a blocked connection says what keeps it', () => {
  showAlert.mockClear();
  const store = startStore();
  // Marks the connection as blocked before the login fails. The timeout counts as unanswered, and
  // both together choose this text over the plain network error.
  store.dispatch(connectFailure(true));
  store.dispatch(loginRequest({ user: 'demo', password: 'right' }));
  store.dispatch(loginFailure(networkFailure('Socket connection timeout')));
  expect(showAlert.mock.lastCall![0].message).toBe('网络阻止了实时连接，收不到新消息');
});

test('a stored session that does not resume interrupts nobody', () => {
  showAlert.mockClear();
  const store = startStore();
  store.dispatch(loginRequest({ resume: 'token' }));
  // The flag makes the watcher return at once, and takeLatest has by then cancelled the task of
  // the request before. So nothing is left waiting when the failure comes.
  store.dispatch(loginRequest({ resume: 'token' }, true));
  store.dispatch(loginFailure(new TypeError('Failed to fetch')));
  expect(showAlert).not.toHaveBeenCalled();
});
