import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState, Image, StyleSheet, Text, View } from 'react-native';

import { isStorageFailure } from '@/database';
import i18n from '@/i18n';
import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { PreferenceStore } from '@/lib/preferenceStore';
import { CERTIFICATE_KEY } from '@/lib/storageKeys';
import { BASE_API_URL } from '@/platform/buildSettings';
import { keyValueStore } from '@/platform/keyValueStore';
import { network } from '@/platform/network';
import { isSecureContext } from '@/platform/secureContext';
import { system } from '@/platform/system';
import { useAppDispatch, useAppSelector } from '@/store';
import { serverFailure, serverRequest } from '@/store/actions/server';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { FormScreenContainer } from '@/ui/FormScreenContainer';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { NoticeDialog, type NoticeDialogHandle } from '@/ui/NoticeDialog';
import { sharedStyles } from '@/ui/sharedStyles';

import { PrivacyNotice } from './PrivacyNotice';
import { basicAuth, completeUrl } from './serverAddress';

const SERVER_KEY = '@server';
const PERMISSION_KEY = '@permission';

/** From a failed connection to the next try, unless the network or the user is back before. */
const AGAIN_AFTER = 10_000;
const SLOW_AFTER = 500;

/** Makes the built-in server the chosen one and answers its completed address. */
async function pinServer(): Promise<string> {
  const server = completeUrl(BASE_API_URL);
  const stored = await keyValueStore.getItem(SERVER_KEY);
  if (stored === server) return server;
  // No client certificate may stay bound to the address that is replaced.
  if (stored) await PreferenceStore.setStringAsync(`${CERTIFICATE_KEY}-${stored}`, null);
  await basicAuth(server, BASE_API_URL).catch(logError);
  await keyValueStore.setItem(SERVER_KEY, server);
  return server;
}

/** The first screen: asks once for consent to the privacy terms, then leads on to the built-in server. */
export function OnboardingView() {
  const colors = useColors();
  const dispatch = useAppDispatch();
  const dialog = useRef<NoticeDialogHandle>(null);
  const [isRefused, setRefused] = useState(false);
  const hasFailed = useAppSelector(({ server }) => server.failure);
  const isConnecting = useAppSelector(({ server }) => server.connecting);
  const error = useAppSelector(({ server }) => server.error);

  const askConsent = useCallback(
    (connect: () => void) => {
      const accept = async () => {
        await keyValueStore.setItem(PERMISSION_KEY, 'true');
        connect();
      };
      dialog.current?.show(
        '- 用户隐私政策 -',
        <PrivacyNotice />,
        '同意并继续',
        '不同意',
        () => accept().catch(logError),
        () => {
          system.exitApp();
          // A browser, and some phones, don't let an app end itself.
          setRefused(true);
        },
      );
    },
    [dialog],
  );

  const enter = useCallback(
    (silent = false) => {
      setRefused(false);
      if (!isSecureContext) return;
      const start = async () => {
        const server = await pinServer();
        const connect = () => dispatch(serverRequest(server, null, silent));
        if ((await keyValueStore.getItem(PERMISSION_KEY)) === 'true') connect();
        else askConsent(connect);
      };
      start().catch((error) => {
        logError(error);
        dispatch(serverFailure(error));
      });
    },
    [askConsent, dispatch],
  );
  useFocusEffect(useCallback(() => enter(), [enter]));

  // Whoever was logged in still is, once their session can be read: that takes a new start.
  const isUnreadable = isStorageFailure(error);
  const retry = () => (isUnreadable ? system.restartApp() : enter());

  const isWaiting = hasFailed && !isConnecting && !isUnreadable;
  useFocusEffect(
    useCallback(() => {
      if (!isWaiting) return;
      const again = () => enter(true);
      const timer = setTimeout(again, AGAIN_AFTER);
      const subscription = network.onReturn(again);
      // In China an iPhone lets nothing out until its owner has answered a question of the system, which lies over the app.
      const appState = AppState.addEventListener('change', (state) => state === 'active' && again());
      return () => {
        clearTimeout(timer);
        subscription.remove();
        appState.remove();
      };
    }, [isWaiting, enter]),
  );

  let obstacle: string | undefined;
  if (!isSecureContext) obstacle = i18n.t('Insecure_connection');
  else if (isRefused) obstacle = i18n.t('Terms_refused');
  else if (hasFailed && error) obstacle = errorText(error);

  return (
    <FormScreenContainer testID="onboarding-view">
      <View style={styles.content}>
        {/* The logo stands where the launch picture shows it; the words hang below it. */}
        <View>
          <Image source={require('@/static/images/logo.png')} style={styles.logo} fadeDuration={0} />
          <View style={styles.words}>
            <Text style={[sharedStyles.textSemibold, styles.line, { color: colors.titleText }]}>Halvora</Text>
            <Text
              style={[
                sharedStyles.textRegular,
                styles.line,
                { color: colors[obstacle ? 'titleText' : 'auxiliaryText'] },
              ]}
            >
              {obstacle ?? i18n.t('Onboarding_subtitle')}
            </Text>
            {isRefused || hasFailed ? (
              <Button
                title={i18n.t(isRefused ? 'Open_again' : 'Try_again')}
                onPress={retry}
                loading={isConnecting}
                style={styles.button}
              />
            ) : (
              isConnecting && <SlowSign />
            )}
          </View>
        </View>
        <NoticeDialog ref={dialog} />
      </View>
    </FormScreenContainer>
  );
}

/** A server that answers soon needs none, which would only flash. */
function SlowSign() {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER);
    return () => clearTimeout(timer);
  }, []);
  return isSlow ? <LoadingIndicator style={styles.button} /> : null;
}

const styles = StyleSheet.create({
  // Evens out the form's larger room at its end.
  content: { flex: 1, marginTop: 15, alignItems: 'center', justifyContent: 'center' },
  logo: { width: 100, height: 100, resizeMode: 'contain' },
  words: { position: 'absolute', top: 116, start: -100, end: -100, alignItems: 'center' },
  button: { minWidth: 160, marginTop: 24 },
  line: { fontSize: 16, lineHeight: 24, textAlign: 'center' },
});
