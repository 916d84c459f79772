/*
 * Collects a user name and a password and hands them to the shared login form, which gets the same
 * logIn function for its submit as the password field's return key. One check of both fields feeds
 * the form and the login hook alike. Whether the server is the operator's decides the labels and
 * the title, and on the web also whether the browser may fill the fields in.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import type { TextInput } from 'react-native';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormTextInput } from '@/ui/FormTextInput';

import { LoginForm, loginFormOptions, useLogIn } from './LoginForm';
import { OtherLogins } from './OtherLogins';
import { useIsLoginSaved, useIsOtherServer } from './OtherServer';

/** Of a server that isn't the operator's. */
export const USERNAME_LOGIN = '用户名登录';

/**
 * The title until the screen knows its server; the component replaces it for another one.
 */
export const passwordLoginOptions = loginFormOptions('Halvora号登录');

/** Login with the account's number and its password. Other servers know no such numbers, and may not ask for them. */
export function PasswordLoginView({ navigation, route }: ScreenProps<'PasswordLoginView'>) {
  const { auxiliaryText } = useColors();
  const settings = useAppSelector((state) => state.settings);
  // The route's username is just a starting value: later changes of the parameter don't overwrite
  // what the user has typed.
  const [user, setUser] = useState(route.params?.username ?? '');
  const [password, setPassword] = useState('');
  const passwordRef = useRef<TextInput>(null);
  const isOther = useIsOtherServer();
  const isSaved = useIsLoginSaved();
  const userLabel = isOther ? i18n.t('Username') : 'Halvora号';
  // A layout effect, so that the title is replaced before the user sees the wrong one.
  useLayoutEffect(() => {
    if (isOther) navigation.setOptions({ title: USERNAME_LOGIN });
  }, [isOther, navigation]);

  // Trimming serves this test alone: " " counts as empty, but " ann " passes and goes to useLogIn
  // with its spaces.
  const isValid = user.trim() !== '' && password.trim() !== '';
  const logIn = useLogIn({ user, password }, isValid);

  // Handed to the form as a prop rather than placed among its fields. The reset button depends on
  // a server setting, the link to the SMS login doesn't.
  const others = (
    <>
      {settings.Accounts_PasswordReset ? (
        <Button
          title={i18n.t('Forgot_password')}
          type="secondary"
          onPress={() => navigation.navigate('ForgotPasswordView')}
          color={auxiliaryText}
          fontSize={14}
          testID="login-view-forgot-password"
        />
      ) : null}
      <OtherLogins
        links={[
          {
            title: '手机短信登录',
            onPress: () => navigation.navigate('SMSLoginView'),
            testID: 'login-view-password-login',
          },
        ]}
      />
    </>
  );

  return (
    <LoginForm isValid={isValid} onSubmit={logIn} others={others}>
      <FormTextInput
        label={userLabel}
        placeholder={userLabel}
        value={user}
        onChangeText={setUser}
        onSubmitEditing={() => passwordRef.current?.focus()}
        submitBehavior="submit"
        keyboardType="email-address"
        textContentType="username"
        autoComplete={isSaved ? 'username' : undefined}
        returnKeyType="next"
        testID="login-view-email"
      />
      <FormTextInput
        inputRef={passwordRef}
        label={i18n.t('Password')}
        placeholder={String(settings.Accounts_PasswordPlaceholder || i18n.t('Password'))}
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={logIn}
        secureTextEntry
        textContentType="password"
        autoComplete={isSaved ? 'current-password' : undefined}
        returnKeyType="send"
        testID="login-view-password"
      />
    </LoginForm>
  );
}
