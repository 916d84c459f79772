/*
 * Collects a mobile number, the code sent to it, a name and a new password, and registers an
 * account with them. A submit goes through register(), which checks the input, to useSubmit, which
 * sends it; the reply's username and the typed password then become a login request. Failures on
 * that path end in tellFailure. The two stages have their own busy states, isSending for the
 * registration and isLoggingIn for the login, and the button and register() heed both.
 */
import { useRef, useState } from 'react';
import { StyleSheet, type TextInput } from 'react-native';

import i18n from '@/i18n';
import { showConfirmationAlert, showErrorAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { showAlert } from '@/platform/alert';
import { Failure, isFailure } from '@/platform/failure';
import { offerLogin } from '@/platform/offerLogin';
import { useAppSelector } from '@/store';
import { loginRequest } from '@/store/actions/login';
import { logIn, wantLogin } from '@/sync/session/wantedLogin';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { FormTextInput } from '@/ui/FormTextInput';

import { Agreement, AGREEMENT_MISSING, LegalLink } from './Agreement';
import { ExternalLoginButtons } from './external/ExternalLoginButtons';
import { FormLogo } from './FormHeading';
import { formStyles } from './formStyles';
import { isMobile } from './isMobile';
import { MobileField } from './MobileField';
import { isNewPassword, NewPasswordFields, NO_PASSWORD } from './NewPasswordFields';
import { OtherServer, useIsLoginSaved, useIsOtherServer } from './OtherServer';
import { SmsCodeField } from './SmsCodeField';
import { useOwnLogin } from './useOwnLogin';
import { useSubmit } from './useSubmit';

/**
 * Takes what the submit threw. A missing answer leaves open whether the account was made, so the
 * user is offered the login; other errors are shown as they are. The event is logged for both.
 */
function tellFailure(error: unknown) {
  logEvent(events.REGISTER_DEFAULT_SIGN_UP_F);
  if (!isFailure(error, 'Answer_missing')) return showFailure(error);
  // Where the account is there by now, registering again would only say that the number is taken.
  showConfirmationAlert({
    title: i18n.t('Oops'),
    message: i18n.t('Answer_missing'),
    confirmationText: i18n.t('Login'),
    onPress: () => NavigationService.navigate('LoginView'),
  });
}

/** Opens an account for a mobile number that a code was sent to, and logs in to it. */
export function SMSRegisterView() {
  const { auxiliaryText, actionTintColor } = useColors();
  useOwnLogin();
  const isOther = useIsOtherServer();
  const isLoggingIn = useAppSelector((state) => state.login.isFetching);
  const [mobile, setMobile] = useState('');
  const [code, setCode] = useState('');
  const [name, setName] = useState('');
  const [newPassword, setNewPassword] = useState(NO_PASSWORD);
  // Agreed from the start; the user can only take it back. On another server the box isn't shown
  // and its value doesn't count.
  const [isChecked, setIsChecked] = useState(true);
  const codeRef = useRef<TextInput>(null);
  const nameRef = useRef<TextInput>(null);
  const passwordRef = useRef<TextInput>(null);
  const isSaved = useIsLoginSaved();

  const { password } = newPassword;
  // Blank text counts as missing, so a code of two spaces fails. isNewPassword judges the whole
  // value of the password fields, though only its password is sent.
  const isValid =
    [name, password, code].every((text) => text.trim() !== '') &&
    isMobile(mobile) &&
    isNewPassword(newPassword);

  const { isSending, submit } = useSubmit(async (context) => {
    // Taken before the request, so that the wish dates from the submit and not from the reply.
    // Moving it below the await would change what logIn is given to judge.
    const wish = wantLogin();
    // The login below uses the username of this reply, which need not be the name that was typed.
    const { user } = await context.client.register({ name, pass: password, mobile, code });
    // Whoever registered again would be told only that the number is taken.
    const refusal = i18n.t('Registered_not_logged_in');
    // The two undefined keep the places of the optional arguments that SetUsernameView fills; the
    // text for a refused login comes fourth.
    const request = loginRequest({ user: user.username, password }, undefined, undefined, refusal);
    // By now the account exists, but logIn did not take the request. The throw leads to
    // tellFailure, which shows it as an ordinary failure, and skips the offer below.
    if (!logIn(wish, request)) throw new Failure('Registered_not_logged_in');
    if (isSaved) offerLogin(user.username, password);
  }, tellFailure);

  // Also called by the keyboard's submit in the password fields, where a disabled or loading
  // button stops nothing. Hence the busy check here, without which a second submit could register
  // the same number twice.
  const register = () => {
    if (isSending || isLoggingIn) return;
    logEvent(events.REGISTER_DEFAULT_SIGN_UP);
    // A missing agreement is told before wrong input: with the box unticked and the name empty,
    // the user reads AGREEMENT_MISSING first. The event above counts such attempts too.
    const isAgreed = isOther || isChecked;
    if (isAgreed && isValid) void submit();
    else showErrorAlert(isAgreed ? '您输入的信息有误' : AGREEMENT_MISSING, i18n.t('Oops'));
  };

  return (
    <FormScreenContainer testID="register-view">
      <FormContainerInner>
        <OtherServer />
        <ExternalLoginButtons />
        <FormLogo style={styles.logo} />
        <MobileField
          value={mobile}
          onChangeText={setMobile}
          onSubmitEditing={() => codeRef.current?.focus()}
          testID="mobile-verify-mobile"
        />
        <SmsCodeField
          mobile={mobile}
          isTried={isSending}
          onSent={() => showAlert({ title: '提示', message: '短信发送成功', cancelable: true })}
          inputRef={codeRef}
          value={code}
          onChangeText={setCode}
          onSubmitEditing={() => nameRef.current?.focus()}
        />
        <FormTextInput
          inputRef={nameRef}
          label={i18n.t('Name')}
          placeholder={i18n.t('Name')}
          value={name}
          onChangeText={setName}
          onSubmitEditing={() => passwordRef.current?.focus()}
          submitBehavior="submit"
          textContentType="name"
          autoComplete="name"
          returnKeyType="next"
          testID="register-view-name"
        />
        <NewPasswordFields
          inputRef={passwordRef}
          value={newPassword}
          onChange={setNewPassword}
          onSubmit={register}
        />
        <Button
          title={i18n.t('Register')}
          onPress={register}
          loading={isSending || isLoggingIn}
          disabled={!isValid}
          style={formStyles.submit}
          testID="register-view-submit"
        />
        {/* The operator's terms are none of another server's. */}
        {!isOther && (
          <Agreement isChecked={isChecked} onChange={setIsChecked} color={auxiliaryText}>
            我已阅读并同意{' '}
            <LegalLink page="agreement" color={actionTintColor}>
              {i18n.t('Terms_of_Service')}
            </LegalLink>{' '}
            {i18n.t('and')}{' '}
            <LegalLink page="privacy" color={actionTintColor}>
              {i18n.t('Privacy_Policy')}
            </LegalLink>
          </Agreement>
        )}
      </FormContainerInner>
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  logo: { marginTop: 10, marginBottom: 20 },
});
