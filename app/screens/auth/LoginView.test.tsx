/*
 * Runs the login screen against a mocked carrier service and a real store. `start` presses the
 * one-tap button and lets the preparation finish; after that `finish` plays the carrier's later
 * events, and store actions play the chat server. The last tests change the server or remove the
 * carrier and check which ways to log in are left.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';

import { BASE_API_URL } from '@/platform/buildSettings';
import { carrierLogin } from '@/platform/carrierLogin';
import type { CarrierLoginEvent } from '@/platform/carrierLogin.types';
import { loginFailure } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import { addSettings } from '@/store/actions/settings';

import { LoginView } from './LoginView';
import { answerDialog, press, renderScreen } from './testScreen';
import { WorkspaceView } from './WorkspaceView';

/**
 * Does nothing until the screen adds its listener, so a test has to await `start` before calling
 * it.
 */
let finish = (_: CarrierLoginEvent) => {};
// Jest lifts this call above the imports, so the factory can't use `finish`; the listener is
// connected in `beforeEach` instead.
jest.mock('@/platform/carrierLogin', () => ({
  carrierLogin: {
    configure: jest.fn(),
    initialise: jest.fn(async () => ({ code: 8000 })),
    clearPreLoginCache: jest.fn(),
    preLogin: jest.fn(async () => ({ code: 7000 })),
    login: jest.fn(),
    addListener: jest.fn(),
  },
}));
const service = jest.mocked(carrierLogin!);

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations given in the factory, so the codes
  // 8000 and 7000 stay the default answers. The count of `navigate` calls in the last test relies
  // on this, as all tests share `props`.
  jest.clearAllMocks();
  service.addListener.mockImplementation((_, listener) => {
    finish = listener;
    return { remove: jest.fn() };
  });
});

const SUBMIT = 'register-view-submit';
const props = { navigation: { navigate: jest.fn() } } as unknown as ComponentProps<typeof LoginView>;
const open = () => renderScreen(<LoginView {...props} />);
const start = () => act(async () => press(SUBMIT));

test('without consent the carrier is not asked', async () => {
  open();
  // The box starts ticked, so one press empties it.
  press('login-view-agreement');
  await start();
  expect(screen.getByText('请先阅读并同意我们的《用户协议》及《隐私政策》')).toBeTruthy();
  expect(service.initialise).not.toHaveBeenCalled();
  answerDialog();
});

test('each failure of the carrier is told and the next attempt works', async () => {
  open();
  // Replaces one answer only; the next attempt gets 7000 again and reaches `login`.
  service.preLogin.mockResolvedValueOnce({ code: 2016 });
  await start();
  expect(screen.getByText(/请打开4G或5G数据网络/)).toBeTruthy();
  expect(service.login).not.toHaveBeenCalled();
  answerDialog();

  await start();
  // Three events, three outcomes: 6004 leaves the button busy, 9001 ends the wait with a dialog
  // that names the code, and 6002 ends it without one.
  act(() => finish({ code: 6004 }));
  expect(screen.getByTestId(SUBMIT)).toBeBusy();
  act(() => finish({ code: 9001 }));
  expect(screen.getByText(/code=9001/)).toBeTruthy();
  expect(screen.getByTestId(SUBMIT)).not.toBeBusy();
  answerDialog();

  await start();
  act(() => finish({ code: 6002 }));
  expect(screen.queryByTestId('dialog')).toBeNull();
  expect(screen.getByTestId(SUBMIT)).not.toBeBusy();
});

test('the token goes to the chat server, whose refusal ends the wait', async () => {
  const { store, dispatch } = open();
  await start();
  act(() => finish({ code: 6000, content: 'carrier-13800138000' }));
  expect(dispatch.mock.lastCall?.[0]).toMatchObject({ token: 'carrier-13800138000' });
  // The carrier is done, yet the button stays busy: the login now waits for the chat server.
  expect(screen.getByTestId(SUBMIT)).toBeBusy();

  // The failure reaches the screen through the store alone, and that has to end the wait.
  act(() => void store.dispatch(loginFailure(new Error('网络异常'))));
  expect(screen.getByText('网络异常')).toBeTruthy();
  expect(screen.getByTestId(SUBMIT)).not.toBeBusy();
});

test("a server that isn't the operator's is named, and offered no word of the carrier's", () => {
  const { store } = open();
  // The app's name stands in this address although the host ends elsewhere, so finding the name in
  // it must not be enough.
  act(() => void store.dispatch(selectServerRequest('https://chat.halvora.example.evil.example/a')));
  // Registration has to be open, or the link pressed below would not be there.
  act(() => void store.dispatch(addSettings({ Accounts_RegistrationForm: 'Public' })));
  expect(screen.getByText('不是 Halvora 的服务器')).toBeTruthy();
  expect(screen.getByTestId('login-view-server')).toHaveTextContent(/evil\.example\/a$/);
  expect(screen.queryByTestId(SUBMIT)).toBeNull();
  fireEvent.press(screen.getByText('立即注册'));
  expect(props.navigation.navigate).toHaveBeenLastCalledWith('SMSRegisterView');
});

test("the operator's own server is known however its address was typed", () => {
  const { store } = open();
  // Host names ignore case, so a capital letter must not turn the operator's server into another
  // one.
  act(() => void store.dispatch(selectServerRequest(BASE_API_URL.replace('chat', 'Chat'))));
  expect(screen.queryByText('不是 Halvora 的服务器')).toBeNull();
  expect(screen.getByTestId(SUBMIT)).toBeTruthy();
});

test('a build without the carrier offers the other ways alone', () => {
  // Null is what a build without the carrier exports. It is put back at the end of the test, as
  // the mocked module is shared by the whole file.
  const without = jest.replaceProperty(jest.requireMock('@/platform/carrierLogin'), 'carrierLogin', null);
  // Both screens get the same `navigate` mock, so a single loop can check the ways out of either.
  const { store } = renderScreen(
    <>
      <LoginView {...props} />
      <WorkspaceView {...(props as unknown as ComponentProps<typeof WorkspaceView>)} />
    </>,
  );
  act(() => void store.dispatch(addSettings({ Accounts_RegistrationForm: 'Public' })));
  expect(screen.getByText('Halvora')).toBeTruthy();
  expect(screen.queryByTestId(SUBMIT)).toBeNull();
  const ways = [
    [screen.getByRole('button', { name: 'Halvora号登录' }), 'PasswordLoginView'],
    [screen.getByRole('button', { name: '手机短信登录' }), 'SMSLoginView'],
    [screen.getByRole('link', { name: '立即注册' }), 'SMSRegisterView'],
    [screen.getByTestId('workspace-view-register'), 'SMSRegisterView'],
  ] as const;
  for (const [way, route] of ways) {
    fireEvent.press(way);
    expect(props.navigation.navigate).toHaveBeenLastCalledWith(route);
  }
  // With the box emptied, pressing the password button must show the dialog and leave the count at
  // the four calls made in the loop.
  press('login-view-agreement');
  fireEvent.press(ways[0][0]);
  expect(props.navigation.navigate).toHaveBeenCalledTimes(ways.length);
  answerDialog();
  without.restore();
});
