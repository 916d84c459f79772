/*
 * Registers the user through the carrier's one-tap login. On mounting, the carrier service is
 * configured, initialised and made to fetch the number; the button stays disabled until all of
 * that has succeeded. A press then runs open by way of useCarrierLogin, which also supplies the
 * running state. The link to registration by SMS doesn't depend on any of this, so it works where
 * the preparation fails.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { logError } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { carrierLogin } from '@/platform/carrierLogin';
import type { CarrierLogin } from '@/platform/carrierLogin.types';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormContainerInner, FormScreenContainer } from '@/ui/FormScreenContainer';
import { sharedStyles } from '@/ui/sharedStyles';

import { NUMBER_FETCHED, READY } from './carrierCodes';
import { carrierPage } from './carrierPage';
import { FormHeading } from './FormHeading';
import { OtherLogins } from './OtherLogins';
import { openCarrierPage, STEP_TIMEOUT, UNSUPPORTED, useCarrierLogin } from './useCarrierLogin';

/**
 * A copy with one entry changed, so the carrier page shared with other code keeps its own return
 * image. Both prepare and later attempts use it.
 */
const page = { ...carrierPage, privacyWebNavReturnImage: 'close' };
const NOT_PREPARED = '一键登录初始化失败,请切换其它注册方式';

/** Has the carrier fetch the phone's number. Answers what went wrong, in the user's words. */
async function prepare(): Promise<string | undefined> {
  // The steps build on each other and stop at the first that fails. Undefined means that all went
  // well, so the caller tests for a message, not for success.
  if (!carrierLogin) return UNSUPPORTED;
  try {
    carrierLogin.configure(page);
    if ((await carrierLogin.initialise(STEP_TIMEOUT)).code !== READY) return '一键登录初始化失败';
    if ((await carrierLogin.preLogin(STEP_TIMEOUT)).code !== NUMBER_FETCHED) return NOT_PREPARED;
  } catch (error) {
    // A thrown error is logged and ends in the same message as a failed fetch, so the promise
    // doesn't reject and the caller needs no catch.
    logError(error);
    return NOT_PREPARED;
  }
}

/** Opens an account for the phone's own number, and the way to do so with another. */
export function RegisterView({ navigation }: ScreenProps<'RegisterView'>) {
  const { titleText } = useColors();
  const [isPrepared, setPrepared] = useState(false);
  // A ref, because its change needs no redraw and open must see the current value at once.
  const isFirstAttempt = useRef(true);

  useEffect(() => {
    // Preparing can outlast the screen; the flag keeps a late failure from raising an alert over
    // whatever screen follows.
    let isGone = false;
    void prepare().then((failure) => {
      if (isGone) return;
      if (failure) showErrorAlert(failure, i18n.t('Oops'));
      else setPrepared(true);
    });
    return () => {
      isGone = true;
    };
  }, []);

  const open = async (service: CarrierLogin) => {
    // What the carrier fetched ahead is good for one login only.
    if (!isFirstAttempt.current) return openCarrierPage(service, page);
    // Cleared before the login starts, so even a first attempt that fails uses up the fetched
    // number and the next press takes the longer way through openCarrierPage.
    isFirstAttempt.current = false;
    service.login();
    return true;
  };
  const { isRunning, start } = useCarrierLogin({ open, refusal: '一键登录失败，请重试或选择其它注册方式!' });

  return (
    <FormScreenContainer testID="register-view">
      <FormContainerInner>
        <View style={styles.content}>
          <FormHeading title="Halvora" />
          <Button
            title="本机号码一键注册并登录"
            onPress={start}
            loading={isRunning}
            disabled={!isPrepared}
            style={styles.button}
            testID="register-view-submit"
          />
          <Text style={[sharedStyles.textBold, styles.note, { color: titleText }]}>
            {'使用本机号码进行快速注册并自动登录\n登录成功请尽快完善个人信息并设置登录密码'}
          </Text>
          <OtherLogins
            title="其它注册方式"
            links={[
              {
                title: '手机短信注册',
                onPress: () => navigation.navigate('SMSRegisterView'),
                testID: 'register-view-sms',
              },
            ]}
          />
        </View>
      </FormContainerInner>
    </FormScreenContainer>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', paddingTop: 28 },
  button: { width: '100%', marginTop: 66 },
  note: { fontSize: 12, lineHeight: 20, textAlign: 'center', marginBottom: 8 },
});
