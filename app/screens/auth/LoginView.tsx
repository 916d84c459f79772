/*
 * Offers the first choice of login. Where the carrier can identify the phone, a one-tap button
 * leads and the other logins are links below it; elsewhere password and code become the main
 * buttons. `onceAgreed` holds a button back until the box is ticked, and `open` holds navigation
 * back while a carrier login runs. On another server the operator's heading and agreement are left
 * out. Shortly after it appears, the screen also asks for storage access.
 */
import type { ParamListBase } from '@react-navigation/native';
import type { StackNavigationOptions, StackScreenProps } from '@react-navigation/stack';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { UpdatePrompt } from '@/screens/update/UpdatePrompt';
import { useUpdateCheck } from '@/screens/update/useUpdateCheck';
import { useAppSelector } from '@/store';
import { getShowRegistration } from '@/store/selectors';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';

import { Agreement, AGREEMENT_MISSING, LegalLink } from './Agreement';
import { askPermission } from './askPermission';
import { FormHeading } from './FormHeading';
import { LegalButton } from './LegalButton';
import { Links, OtherLogins } from './OtherLogins';
import { OtherServer, useIsOtherServer } from './OtherServer';
import { USERNAME_LOGIN } from './PasswordLoginView';
import { useCarrierLogin, useHasCarrierLogin } from './useCarrierLogin';

/**
 * Looks at the bottom of the stack: with any route but `NewServerView` there, the back button is
 * replaced by nothing. Otherwise `headerLeft` isn't set at all, which keeps the navigator's own
 * button; setting it to undefined is avoided by the spread.
 */
export const loginOptions = ({ navigation }: StackScreenProps<ParamListBase>): StackNavigationOptions => ({
  title: '用户登录',
  // The welcome would only lead here again; from another server there is a way back.
  ...(navigation.getState().routes[0]?.name !== 'NewServerView' && { headerLeft: () => null }),
  headerRight: () => <LegalButton testID="register-view-more" />,
});

type Route = 'SMSLoginView' | 'PasswordLoginView' | 'WorkspaceView' | 'RegisterView' | 'SMSRegisterView';

const STORAGE_CHECK_DELAY = 500;
/**
 * One text for each way in which the permission can be missing, handed to `askPermission` as a
 * set.
 */
const STORAGE = {
  unavailable: '您的设备不支持APP读写手机储存权限',
  refused: '您已经拒绝授权，一键登录功能及图片文件访问受限',
  blocked: '您已经禁用APP读写手机储存权限,一键登录功能及图片文件访问受限',
};

/** Login with the phone's own number where that can be had, and the ways to the other logins. */
export function LoginView({ navigation }: ScreenProps<'LoginView'>) {
  const { isRunning, start } = useCarrierLogin();
  const update = useUpdateCheck();
  const { bodyText, tintColor, chatComponentBackground } = useColors();
  // Ticked from the start, so a first press on the main button goes through unless the user has
  // emptied the box.
  const [isChecked, setIsChecked] = useState(true);

  useEffect(() => {
    // A rejection is logged here because nobody awaits the timer's callback; it would otherwise go
    // unhandled.
    const ask = () => askPermission('WRITE_EXTERNAL_STORAGE', STORAGE).catch(logError);
    const timer = setTimeout(ask, STORAGE_CHECK_DELAY);
    // Leaving within the half second cancels the question, so it can't appear over the next
    // screen.
    return () => clearTimeout(timer);
  }, []);

  // Gives back a handler and runs nothing itself. It reads the tick of the current render, so an
  // emptied box counts from the next render on.
  const onceAgreed = (act: () => void) => () =>
    isChecked ? act() : showErrorAlert(AGREEMENT_MISSING, i18n.t('Oops'));
  const canRegister = useAppSelector(getShowRegistration);
  const isOther = useIsOtherServer();
  const isOneClick = useHasCarrierLogin();
  // Without the carrier, registration goes straight to the form with a code by SMS, as
  // `RegisterView` is chosen only where one-tap login exists.
  const registration = isOneClick ? 'RegisterView' : 'SMSRegisterView';
  // The first call names the route while rendering, the second is the press. While a carrier login
  // runs the press does nothing, so the user can't wander off to another form before its outcome
  // is known.
  const open = (route: Route) => () => {
    if (!isRunning) navigation.navigate(route);
  };
  // Kept as an object because it serves twice: spread into a button without the carrier, or listed
  // as a link with it. The operator's own name for the account would mean nothing on another
  // server, hence the other title there.
  const withPassword = {
    title: isOther ? USERNAME_LOGIN : 'Halvora号登录',
    onPress: open('PasswordLoginView'),
  };
  const withCode = { title: '手机短信登录', onPress: open('SMSLoginView') };

  return (
    <FormScreenContainer testID="login-view">
      <FormContainerInner>
        <OtherServer />
        <View style={styles.content}>
          {!isOther && (
            <View style={styles.heading}>
              <FormHeading title="Halvora" />
            </View>
          )}
          {isOneClick ? (
            <Button
              title="本机号码一键登录"
              onPress={onceAgreed(() => void start())}
              loading={isRunning}
              testID="register-view-submit"
              style={styles.button}
            />
          ) : (
            <>
              <Button {...withPassword} onPress={onceAgreed(withPassword.onPress)} style={styles.way} />
              <Button
                {...withCode}
                onPress={onceAgreed(withCode.onPress)}
                type="secondary"
                backgroundColor={chatComponentBackground}
                style={styles.way}
              />
            </>
          )}
          {!isOther && (
            <Agreement isChecked={isChecked} onChange={setIsChecked} color={bodyText}>
              我已阅读并同意
              <LegalLink page="agreement" color={tintColor}>
                《用户协议》
              </LegalLink>
              和
              <LegalLink page="privacy" color={tintColor}>
                《隐私政策》
              </LegalLink>
            </Agreement>
          )}
          {isOneClick && <OtherLogins links={[withCode, withPassword]} />}
          <Links
            links={[
              ...(canRegister ? [{ title: i18n.t('Create_account'), onPress: open(registration) }] : []),
              { title: i18n.t('Your_workspace'), onPress: open('WorkspaceView') },
            ]}
          />
        </View>
        <UpdatePrompt ref={update} />
      </FormContainerInner>
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', paddingTop: 28 },
  heading: { marginBottom: 42 },
  button: { width: '100%', marginBottom: 10 },
  way: { width: '100%', marginBottom: 12 },
});
