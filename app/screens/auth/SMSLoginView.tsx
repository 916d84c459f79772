/*
 * Holds the number and the code as typed and hands them to useLogIn once both are filled in.
 * SmsCodeField asks for the code by itself and reports back through onSent; the login state in the
 * store tells it when a login is running.
 */
import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { useAppSelector } from '@/store';

import { isMobile } from './isMobile';
import { LoginForm, loginFormOptions, useLogIn } from './LoginForm';
import { MobileField } from './MobileField';
import { SmsCodeField } from './SmsCodeField';

/**
 * Shown first as 119 and counted down to 0 inclusive, so a new code can be asked for after 120
 * seconds.
 */
const RESEND_SECONDS = 119;

export const smsLoginOptions = loginFormOptions('短信登录');

/** Login with a mobile number and a code sent to it. */
export function SMSLoginView() {
  const placeholder = useAppSelector((state) => state.settings.Accounts_EmailOrUsernamePlaceholder);
  const isLoggingIn = useAppSelector((state) => state.login.isFetching);
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const codeRef = useRef<TextInput>(null);
  const isValid = isMobile(mobile) && code.trim() !== '';
  // Gets isValid as well because the keyboard's submit on the code field calls logIn directly,
  // past the form's button.
  const logIn = useLogIn({ mobile, code }, isValid);

  return (
    <LoginForm isValid={isValid} onSubmit={logIn}>
      <MobileField
        iconLeft="mobile"
        placeholder={String(placeholder || i18n.t('Mobile'))}
        value={mobile}
        onChangeText={setMobile}
        onSubmitEditing={() => codeRef.current?.focus()}
        testID="login-view-email"
      />
      <SmsCodeField
        mobile={mobile}
        isTried={isLoggingIn}
        seconds={RESEND_SECONDS}
        onSent={() => AppEventEmitter.emit('Toast', { message: '短信发送成功' })}
        iconLeft="code"
        inputRef={codeRef}
        value={code}
        onChangeText={setCode}
        onSubmitEditing={logIn}
      />
    </LoginForm>
  );
}
