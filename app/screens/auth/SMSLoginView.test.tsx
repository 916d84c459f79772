/*
 * Drives the mobile login form through its test IDs, with a stubbed sendCode in place of the
 * server and fake timers in place of the clock. The first tests follow the request for a code:
 * which numbers are turned down before it, that the countdown waits for the reply instead of the
 * press, and that it belongs to one number. The last test follows the login itself through the
 * store. Replies need settle() and seconds need pass(), since neither moves on alone.
 */
import { act, screen } from '@testing-library/react-native';

import { Refusal } from '@/platform/refusal';
import { loginFailure } from '@/store/actions/login';

import { SMSLoginView } from './SMSLoginView';
import { answerDialog, press, renderScreen, type } from './testScreen';

const NUMBER = '13800138000';
/**
 * Lets promises that are already settled run their callbacks and the state updates that follow.
 * The fake clock stands still meanwhile, so a countdown that starts here still shows 119.
 */
const settle = () => act(async () => {});
const pass = (seconds: number) => act(() => jest.advanceTimersByTime(seconds * 1000));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each(['', ` ${NUMBER}`, `+86${NUMBER}`])('no code is asked for with the number "%s"', (number) => {
  const sendCode = jest.fn();
  renderScreen(<SMSLoginView />, { sendCode });
  type('login-view-email', number);
  press('mobile-verify-send');
  expect(screen.getByText('请输入手机号')).toBeTruthy();
  expect(sendCode).not.toHaveBeenCalled();
  answerDialog();
});

test('the countdown starts when the code was sent, and each refusal is told in the words of the server', async () => {
  const sendCode = jest.fn().mockResolvedValue({ success: false, msg: '发送太频繁' });
  renderScreen(<SMSLoginView />, { sendCode });
  type('login-view-email', NUMBER);

  // Run twice on purpose: a refusal starts no countdown, so the control is still there to be
  // pressed again.
  const isRefused = async () => {
    press('mobile-verify-send');
    await settle();
    expect(screen.getByText('发送太频繁')).toBeTruthy();
    answerDialog();
  };
  await isRefused();
  await isRefused();

  // The reset also clears the two refused calls from the count; without it the single call
  // expected below would be counted as the third.
  sendCode.mockReset().mockResolvedValue({ success: true });
  press('mobile-verify-send');
  press('mobile-verify-send');
  expect(sendCode).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('119秒')).toBeNull();
  await settle();
  expect(screen.getByText('119秒')).toBeTruthy();
  // The count passes from 119 to 0 in 119 seconds, and 0 is still shown for a second, so the
  // control comes back after 120.
  pass(119);
  expect(screen.getByText('0秒')).toBeTruthy();
  pass(1);
  expect(screen.getByTestId('mobile-verify-send')).toBeTruthy();
});

test('a corrected number can be sent a code at once', async () => {
  const sendCode = jest.fn().mockResolvedValue({ success: true });
  renderScreen(<SMSLoginView />, { sendCode });
  type('login-view-email', NUMBER);
  press('mobile-verify-send');
  await settle();
  // Ten digits are no full number, and the countdown stays. Another full number brings the control
  // back while the first one's time still runs.
  type('login-view-email', NUMBER.slice(0, -1));
  expect(screen.getByText('119秒')).toBeTruthy();

  type('login-view-email', '13800138001');
  press('mobile-verify-send');
  await settle();
  expect(sendCode).toHaveBeenLastCalledWith('13800138001');
  expect(screen.getByText('119秒')).toBeTruthy();
});

test('a number that is corrected while its code is on the way gets one too, and only that is told', async () => {
  // Keeps the resolver of each request, in order, so that the test decides when a reply arrives.
  const replies: ((reply: object) => void)[] = [];
  const sendCode = jest.fn(() => new Promise<object>((resolve) => replies.push(resolve)));
  renderScreen(<SMSLoginView />, { sendCode });
  type('login-view-email', NUMBER);
  press('mobile-verify-send');
  type('login-view-email', '13800138001');
  press('mobile-verify-send');
  press('mobile-verify-send');

  // This answers the number that is no longer in the field, so no countdown may start from it.
  replies[0]!({ success: true });
  await settle();
  expect(sendCode.mock.calls).toEqual([[NUMBER], ['13800138001']]);
  expect(screen.queryByText('119秒')).toBeNull();
  replies[1]!({ success: true });
  await settle();
  expect(screen.getByText('119秒')).toBeTruthy();
  expect(sendCode).toHaveBeenCalledTimes(2);
});

test('a failed login stops the spinner and leaves the form as it was', () => {
  const { store, dispatch } = renderScreen(<SMSLoginView />);
  type('login-view-email', NUMBER);
  type('mobile-verify-code', '1234');
  press('login-view-submit');
  expect(dispatch.mock.lastCall?.[0]).toMatchObject({ credentials: { mobile: NUMBER, code: '1234' } });
  expect(screen.getByTestId('login-view-submit')).toBeBusy();

  // Stands in for the server's refusal; the spinner hangs on the login state in the store.
  act(() => void store.dispatch(loginFailure(new Refusal({ code: 400, msg: '验证码错误' }))));
  expect(screen.getByText('验证码错误')).toBeTruthy();
  expect(screen.getByTestId('login-view-submit')).not.toBeBusy();
  expect(screen.getByTestId('login-view-email')).toHaveProp('value', NUMBER);
  expect(screen.getByTestId('mobile-verify-code')).toHaveProp('value', '1234');
});
