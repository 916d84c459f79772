/*
 * Drives the whole form through its test IDs, with the two server calls replaced by mocks that
 * each test lets succeed, fail or hang. `open` renders the screen with the number already typed,
 * `fill` adds the other entries and `reset` presses the button.
 */
import { act, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { Refusal } from '@/platform/refusal';

import { ForgotPasswordView } from './ForgotPasswordView';
import { answerDialog, press, renderScreen, type } from './testScreen';

const NUMBER = '13800138000';

/**
 * `isFocused` has to return true, or the screen would skip `goBack` after a success and the first
 * test could not see it.
 */
function open(forgotPassword: jest.Mock, sendCode = jest.fn()) {
  const navigation = { goBack: jest.fn(), isFocused: () => true };
  const props = { navigation, route: {} } as unknown as ComponentProps<typeof ForgotPasswordView>;
  renderScreen(<ForgotPasswordView {...props} />, { forgotPassword, sendCode });
  type('mobile-verify-mobile', NUMBER);
  return navigation;
}

function fill(password: string, repeated = password) {
  type('mobile-verify-code', '1234');
  type('register-view-password', password);
  type('register-view-password-confirm', repeated);
}

/**
 * The submission goes on after the press, so the awaited `act` lets its promises and state updates
 * settle before the next expectation.
 */
const reset = () => act(async () => press('register-view-submit'));

test('a refusal keeps the entries for another try, and success leads back', async () => {
  const forgotPassword = jest
    .fn()
    .mockRejectedValueOnce(new Refusal({ code: 400, msg: 'password same as current' }));
  const navigation = open(forgotPassword);
  fill('secret');
  await reset();
  expect(screen.getByText('新密码与旧密码一致')).toBeTruthy();
  answerDialog();

  // An ordinary error instead of a `Refusal`, so the general text is expected. `fill` isn't called
  // again: the last call below can carry these values only if the form kept them.
  forgotPassword.mockRejectedValueOnce(new Error('请求超时'));
  await reset();
  expect(screen.getByText('密码设置失败')).toBeTruthy();
  answerDialog();
  expect(navigation.goBack).not.toHaveBeenCalled();

  forgotPassword.mockResolvedValue({ success: true });
  await reset();
  expect(forgotPassword).toHaveBeenLastCalledWith({
    mobile: NUMBER,
    code: '1234',
    password: 'secret',
    confirmPassword: 'secret',
  });
  expect(navigation.goBack).toHaveBeenCalled();
});

// The first pair matches but has only four characters; the second differs only in the case of one
// letter.
test.each([
  ['five', 'five'],
  ['secret', 'Secret'],
])('the passwords "%s" and "%s" can not be sent', async (password, repeated) => {
  const forgotPassword = jest.fn();
  open(forgotPassword);
  fill(password, repeated);
  await reset();
  expect(forgotPassword).not.toHaveBeenCalled();
});

test('a code that was not sent can be asked for again at once', async () => {
  // Takes the promise's resolver, so that the screen can be examined between the press and the
  // answer.
  let answer = (_: object) => {};
  open(
    jest.fn(),
    jest.fn(() => new Promise((resolve) => (answer = resolve))),
  );
  // No answer has come yet, so the countdown must have started with the press.
  press('mobile-verify-send');
  expect(screen.getByText('59秒')).toBeTruthy();

  await act(async () => answer({ success: false, msg: '发送失败' }));
  expect(screen.getByText('发送失败')).toBeTruthy();
  expect(screen.getByTestId('mobile-verify-send')).toBeTruthy();
});

test('a refusal leaves the countdown for the next code as it is', async () => {
  let refuse = (_: Error) => {};
  open(
    jest.fn(() => new Promise((_, reject) => (refuse = reject))),
    jest.fn().mockResolvedValue({ success: true }),
  );
  await act(async () => press('mobile-verify-send'));
  fill('secret');
  await reset();
  await act(async () => refuse(new Refusal({ code: 400, msg: '验证码不正确' })));
  expect(screen.getByText('密码设置失败')).toBeTruthy();
  answerDialog();
  // Matches whatever number of seconds is left, as the clock may have ticked since the code was
  // sent.
  expect(screen.getByText(/^\d+秒$/)).toBeTruthy();
});
