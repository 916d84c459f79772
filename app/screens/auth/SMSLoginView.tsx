import type { StackNavigationOptions } from '@react-navigation/stack';
import { useRef, useState } from 'react';
import { Keyboard, type TextInput } from 'react-native';

import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { useAppDispatch, useAppSelector } from '@/store';
import { loginRequest } from '@/store/actions/login';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';

import { FormHeading } from './FormHeading';
import { formStyles } from './formStyles';
import { isMobile } from './isMobile';
import { LegalButton } from './LegalButton';
import { LoginFormPlace } from './LoginFormPlace';
import { MobileField } from './MobileField';
import { SmsCodeField } from './SmsCodeField';

const RESEND_SECONDS = 119;

export const smsLoginOptions: StackNavigationOptions = {
  title: '短信登录',
  headerTitleAlign: 'center',
  headerRight: () => <LegalButton testID="login-view-more" />,
};

/** Login with a mobile number and a code sent to it. */
export function SMSLoginView() {
  const dispatch = useAppDispatch();
  const isFetching = useAppSelector((state) => state.login.isFetching);
  const settings = useAppSelector((state) => state.settings);
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const codeRef = useRef<TextInput>(null);

  const isValid = isMobile(mobile) && code.trim() !== '';
  const logIn = () => {
    if (!isValid || isFetching) return;
    Keyboard.dismiss();
    dispatch(loginRequest({ mobile, code }));
  };

  return (
    <FormScreenContainer testID="login-view">
      <FormContainerInner>
        {settings.Accounts_ShowFormLogin ? (
          <>
            <FormHeading title={i18n.t('Login')} />
            <MobileField
              placeholder={String(settings.Accounts_EmailOrUsernamePlaceholder || i18n.t('Mobile'))}
              value={mobile}
              onChangeText={setMobile}
              onSubmitEditing={() => codeRef.current?.focus()}
              testID="login-view-email"
            />
            <SmsCodeField
              mobile={mobile}
              seconds={RESEND_SECONDS}
              onSent={() => AppEventEmitter.emit('Toast', { message: '短信发送成功' })}
              inputRef={codeRef}
              value={code}
              onChangeText={setCode}
              onSubmitEditing={logIn}
            />
            <Button
              title={i18n.t('Login')}
              onPress={logIn}
              loading={isFetching}
              disabled={!isValid}
              style={formStyles.submit}
              testID="login-view-submit"
            />
          </>
        ) : (
          <LoginFormPlace />
        )}
      </FormContainerInner>
    </FormScreenContainer>
  );
}
