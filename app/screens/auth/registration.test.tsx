import { act, fireEvent, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';

import { carrierLogin } from '@/platform/carrierLogin';
import type { CarrierLoginEvent } from '@/platform/carrierLogin.types';
import { Refusal } from '@/platform/refusal';
import { loginFailure } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';
import { LOGIN } from '@/store/actionTypes';

import { LoginView } from './LoginView';
import { MobileVerifyView } from './MobileVerifyView';
import { RegisterView } from './RegisterView';
import { SMSRegisterView } from './SMSRegisterView';
import { answerDialog, press, renderScreen, type } from './testScreen';

const mockListeners = new Set<(event: CarrierLoginEvent) => void>();
jest.mock('@/platform/carrierLogin', () => ({
  carrierLogin: {
    configure: jest.fn(),
    initialise: jest.fn(async () => ({ code: 8000 })),
    clearPreLoginCache: jest.fn(),
    preLogin: jest.fn(async () => ({ code: 7000 })),
    login: jest.fn(),
    addListener: (_: string, listener: (event: CarrierLoginEvent) => void) => {
      mockListeners.add(listener);
      return { remove: () => mockListeners.delete(listener) };
    },
  },
}));
const service = jest.mocked(carrierLogin!);

const NUMBER = '13800138000';
const SUBMIT = 'register-view-submit';
const settle = () => act(async () => {});
const submit = () => act(async () => press(SUBMIT));

function fill(password = 'secret') {
  type('mobile-verify-mobile', NUMBER);
  type('mobile-verify-code', '1234');
  type('register-view-name', '小明');
  type('register-view-password', password);
  type('register-view-password-confirm', 'secret');
}

describe("with the phone's own number", () => {
  const navigation = { navigate: jest.fn() };
  const login = { navigation } as unknown as ComponentProps<typeof LoginView>;
  const register = { navigation } as unknown as ComponentProps<typeof RegisterView>;
  const finish = (event: CarrierLoginEvent) =>
    act(() => mockListeners.forEach((listener) => listener(event)));

  test('one token makes one request, also above the login screen, and a refusal allows another try', async () => {
    const { store, dispatch } = renderScreen(
      <>
        <LoginView {...login} />
        <RegisterView {...register} />
      </>,
    );
    await settle();
    const button = () => screen.getAllByTestId(SUBMIT)[1]!;
    await act(async () => fireEvent.press(button()));
    expect(button()).toBeBusy();
    finish({ code: 6000, content: 'token' });
    const requests = dispatch.mock.calls.filter(([action]) => 'token' in (action as object));
    expect(requests).toHaveLength(1);

    act(() => void store.dispatch(loginFailure({ message: '网络异常' })));
    expect(screen.getByText('一键登录失败，请重试或选择其它注册方式!')).toBeTruthy();
    answerDialog();
    expect(button()).not.toBeBusy();

    await act(async () => fireEvent.press(button()));
    expect(service.login).toHaveBeenCalledTimes(2);
    finish({ code: 6002 });
    expect(button()).not.toBeBusy();
  });

  test('a carrier that does not know the number leaves the other way', async () => {
    service.preLogin.mockResolvedValueOnce({ code: 2016 });
    renderScreen(<RegisterView {...register} />);
    await settle();
    expect(screen.getByText('一键登录初始化失败,请切换其它注册方式')).toBeTruthy();
    answerDialog();
    expect(screen.getByTestId(SUBMIT)).toBeDisabled();
    press('register-view-sms');
    expect(navigation.navigate).toHaveBeenCalledWith('SMSRegisterView');
  });
});

describe('with a code', () => {
  test('a refusal keeps the form; the new user is logged in under the name that the server gave', async () => {
    const register = jest
      .fn()
      .mockRejectedValueOnce(new Refusal({ code: 400, msg: '该手机号已注册，请直接登录' }));
    const { dispatch } = renderScreen(<SMSRegisterView />, { register });
    fill();
    await submit();
    expect(screen.getByText('该手机号已注册，请直接登录')).toBeTruthy();
    answerDialog();
    expect(screen.getByTestId('register-view-name')).toHaveProp('value', '小明');

    register.mockResolvedValue({ success: true, user: { username: '11007' } });
    await submit();
    expect(register).toHaveBeenLastCalledWith({ name: '小明', pass: 'secret', mobile: NUMBER, code: '1234' });
    expect(dispatch.mock.lastCall?.[0]).toMatchObject({
      credentials: { user: '11007', password: 'secret' },
      refusal: expect.stringContaining('帐号已注册'),
    });
  });

  test('whoever has left the form is neither logged in nor told of a failure', async () => {
    const answers = [
      () => Promise.resolve({ success: true, user: { username: '11007' } }),
      () => Promise.reject(new Refusal({ code: 400, msg: '该手机号已注册，请直接登录' })),
    ];
    for (const answer of answers) {
      let goOn = () => {};
      const register = jest.fn(() => new Promise<void>((resolve) => (goOn = resolve)).then(answer));
      const { dispatch } = renderScreen(<SMSRegisterView />, { register });
      fill();
      press(SUBMIT);
      await settle();
      expect(register).toHaveBeenCalled();
      screen.unmount();
      dispatch.mockClear();
      renderScreen(<></>);
      await act(async () => goOn());
      expect(dispatch.mock.calls.filter(([{ type: kind }]) => kind === LOGIN.REQUEST)).toEqual([]);
      expect(screen.queryByText('错误提示')).toBeNull();
      screen.unmount();
    }
  });

  test('nothing is sent without consent or with two different passwords', async () => {
    const register = jest.fn();
    renderScreen(<SMSRegisterView />, { register });
    fill();
    press('login-view-agreement');
    await submit();
    expect(screen.getByText('请先阅读并同意我们的《用户协议》及《隐私政策》')).toBeTruthy();
    answerDialog();
    press('login-view-agreement');
    fill('Secret');
    expect(screen.getByTestId(SUBMIT)).toBeDisabled();
    expect(register).not.toHaveBeenCalled();
  });
});

test("another server's registration asks for no consent to the operator's terms", async () => {
  const register = jest.fn().mockResolvedValue({ success: true, user: { username: 'ming' } });
  const { store } = renderScreen(<SMSRegisterView />, { register });
  act(() => void store.dispatch(selectServerRequest('https://chat.elsewhere.example')));
  expect(screen.queryByText('用户协议')).toBeNull();
  expect(screen.queryByTestId('login-view-agreement')).toBeNull();
  fill();
  await submit();
  expect(register).toHaveBeenCalled();
});

test('only a number that the server confirmed is handed on', async () => {
  const verifyCode = jest.fn().mockRejectedValueOnce(new Refusal({ code: 400, msg: '验证码不正确' }));
  const navigation = { dispatch: jest.fn(), isFocused: () => true };
  const props = { navigation, route: { params: { next: 'SMSRegisterView' } } };
  renderScreen(<MobileVerifyView {...(props as unknown as ComponentProps<typeof MobileVerifyView>)} />, {
    verifyCode,
  });
  type('mobile-verify-mobile', NUMBER);
  type('mobile-verify-code', '1234');
  await submit();
  expect(screen.getByText('验证码不正确')).toBeTruthy();
  answerDialog();
  expect(navigation.dispatch).not.toHaveBeenCalled();

  let confirm = () => {};
  verifyCode.mockReturnValue(new Promise<void>((resolve) => (confirm = resolve)));
  press(SUBMIT);
  type('mobile-verify-mobile', '13900139000');
  await act(async () => confirm());
  expect(navigation.dispatch.mock.lastCall[0].payload).toMatchObject({
    name: 'SMSRegisterView',
    params: { mobile: NUMBER },
  });
});
