/*
 * Collects a mobile number, the code sent to it and a new password, then sends them in one call.
 * Each field's submit key moves the focus to the next, and the last one submits like the button
 * does. A failure only shows a dialog and leaves the state alone, so the user can correct one
 * entry and try again.
 */
import { useRef, useState } from 'react';
import { Text, type TextInput } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { undoneText } from '@/lib/errorText';
import type { ScreenProps } from '@/navigation/types';
import { Refusal } from '@/platform/refusal';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { sharedStyles } from '@/ui/sharedStyles';

import { formStyles } from './formStyles';
import { isMobile } from './isMobile';
import { MobileField } from './MobileField';
import { isNewPassword, NewPasswordFields, NO_PASSWORD } from './NewPasswordFields';
import { OtherServer } from './OtherServer';
import { SmsCodeField } from './SmsCodeField';
import { useSubmit } from './useSubmit';

/**
 * `String` keeps a refusal without a message from throwing: `undefined` becomes a text that
 * doesn't match. The search is for a part, so the server may put other words around it.
 */
const isSamePassword = (error: unknown) =>
  error instanceof Refusal && String(error.msg).includes('password same as current');

/**
 * Passed to `useSubmit` as its second argument, so this form words its failures itself.
 */
const tellFailure = (error: unknown) =>
  showErrorAlert(
    isSamePassword(error) ? '新密码与旧密码一致' : undoneText(error, '密码设置失败'),
    i18n.t('Oops'),
  );

/** Sets a new password for whoever holds the account's phone. */
export function ForgotPasswordView({ navigation }: ScreenProps<'ForgotPasswordView'>) {
  const { titleText } = useColors();
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const [newPassword, setNewPassword] = useState(NO_PASSWORD);
  const codeRef = useRef<TextInput>(null);
  const passwordRef = useRef<TextInput>(null);

  // The code only has to hold something other than spaces; whether it is the right one is left to
  // the server.
  const isValid = isMobile(mobile) && code.trim() !== '' && isNewPassword(newPassword);

  const { isSending, submit } = useSubmit(async ({ client }) => {
    // The spread supplies `password` and `confirmPassword` together, the names under which the
    // call expects them.
    await client.forgotPassword({ mobile, code, ...newPassword });
    // The answer may come after the user has left, and going back then would close some other
    // screen.
    if (navigation.isFocused()) navigation.goBack();
  }, tellFailure);
  // The keyboard's submit key leads here too and knows nothing of the button's `disabled`, so
  // validity is checked again.
  const reset = () => {
    if (isValid) void submit();
  };

  return (
    <FormScreenContainer testID="mobile-verify-view">
      <FormContainerInner>
        <OtherServer />
        <Text
          accessibilityRole="header"
          style={[sharedStyles.loginTitle, sharedStyles.textBold, { color: titleText }]}
        >
          {i18n.t('Forgot_password')}
        </Text>
        <MobileField
          value={mobile}
          onChangeText={setMobile}
          onSubmitEditing={() => codeRef.current?.focus()}
          testID="mobile-verify-mobile"
        />
        <SmsCodeField
          mobile={mobile}
          countsAtOnce
          inputRef={codeRef}
          value={code}
          onChangeText={setCode}
          onSubmitEditing={() => passwordRef.current?.focus()}
        />
        <NewPasswordFields
          inputRef={passwordRef}
          value={newPassword}
          onChange={setNewPassword}
          onSubmit={reset}
        />
        <Button
          title={i18n.t('RESET')}
          onPress={reset}
          loading={isSending}
          disabled={!isValid}
          style={formStyles.submit}
          testID="register-view-submit"
        />
      </FormContainerInner>
    </FormScreenContainer>
  );
}
