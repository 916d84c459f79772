import type { StackNavigationOptions } from '@react-navigation/stack';
import { useRef, useState } from 'react';
import { Keyboard, StyleSheet, Text, type TextInput, View } from 'react-native';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useAppDispatch, useAppSelector } from '@/store';
import { loginRequest } from '@/store/actions/login';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { FormHeading } from './FormHeading';
import { formStyles } from './formStyles';
import { LegalButton } from './LegalButton';
import { LoginFormPlace } from './LoginFormPlace';

export const passwordLoginOptions: StackNavigationOptions = {
  title: 'Halvora号登录',
  headerTitleAlign: 'center',
  headerRight: () => <LegalButton testID="login-view-more" />,
};

/** Login with the account's number and its password. */
export function PasswordLoginView({ navigation, route }: ScreenProps<'PasswordLoginView'>) {
  const colors = useColors();
  const dispatch = useAppDispatch();
  const isFetching = useAppSelector((state) => state.login.isFetching);
  const settings = useAppSelector((state) => state.settings);
  const { username = '' } = route.params ?? {};
  const [user, setUser] = useState(username);
  const [password, setPassword] = useState('');
  const passwordRef = useRef<TextInput>(null);

  const isValid = user.trim() !== '' && password.trim() !== '';
  const logIn = () => {
    if (!isValid || isFetching) return;
    Keyboard.dismiss();
    dispatch(loginRequest({ user, password }));
  };

  return (
    <FormScreenContainer testID="login-view">
      <FormContainerInner>
        {settings.Accounts_ShowFormLogin ? (
          <>
            <FormHeading title={i18n.t('Login')} />
            <FormTextInput
              label="Halvora号"
              placeholder="Halvora号"
              value={user}
              onChangeText={setUser}
              onSubmitEditing={() => passwordRef.current?.focus()}
              submitBehavior="submit"
              keyboardType="email-address"
              textContentType="username"
              autoComplete="username"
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
              autoComplete="current-password"
              returnKeyType="send"
              testID="login-view-password"
            />
            <Button
              title={i18n.t('Login')}
              onPress={logIn}
              loading={isFetching}
              disabled={!isValid}
              style={formStyles.submit}
              testID="login-view-submit"
            />
            {settings.Accounts_PasswordReset ? (
              <Button
                title={i18n.t('Forgot_password')}
                type="secondary"
                onPress={() => navigation.navigate('ForgotPasswordView')}
                color={colors.auxiliaryText}
                fontSize={14}
                testID="login-view-forgot-password"
              />
            ) : null}
            <View style={styles.others}>
              <Text style={[sharedStyles.textRegular, styles.text, { color: colors.auxiliaryText }]}>
                其它登录方式
              </Text>
              <Touchable
                accessibilityRole="link"
                onPress={() => navigation.navigate('SMSLoginView')}
                style={styles.link}
                testID="login-view-password-login"
              >
                <Text style={[sharedStyles.textBold, styles.text, { color: colors.actionTintColor }]}>
                  手机短信登录
                </Text>
              </Touchable>
            </View>
          </>
        ) : (
          <LoginFormPlace />
        )}
      </FormContainerInner>
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  others: { alignItems: 'center', marginTop: 12 },
  text: { fontSize: 13, lineHeight: 20 },
  link: { height: 44, paddingHorizontal: 12, justifyContent: 'center' },
});
