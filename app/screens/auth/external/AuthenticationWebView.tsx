/*
 * Shows a sign-in page inside the app and logs the user in from the addresses that page passes
 * through. Reported addresses go to the watch made by followSignIn, which hands back credentials
 * at most once; the callback then starts the login and pops the screen. For an iframe sign-in an
 * injected script turns the page's messages into addresses, so both kinds of answer take the same
 * path. Loading and failure are local state, drawn over the page or in its place.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ScreenProps } from '@/navigation/types';
import { signIn } from '@/platform/signIn';
import { store } from '@/store';
import { wantLogin } from '@/sync/session/wantedLogin';
import { logInWith } from '@/sync/session/webSignIn';
import * as HeaderButton from '@/ui/HeaderButton';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { TryAgain } from '@/ui/TryAgain';

import type { AuthType } from './completion';
import { followSignIn } from './followSignIn';

export type AuthenticationParams = {
  url: string;
  authType: AuthType;
  /** The token that the answer must carry. */
  ssoToken?: string;
};

/** What the server's login page says to the page around it, its address then tells. */
const MESSAGES_TO_ADDRESS = `(function () {
  var post = function () { window.ReactNativeWebView.postMessage(location.href); };
  window.addEventListener('message', function (event) {
    if (event.data && typeof event.data === 'object') location.hash = JSON.stringify(event.data);
  });
  ['pushState', 'replaceState'].forEach(function (name) {
    var original = history[name];
    history[name] = function () {
      var result = original.apply(history, arguments);
      post();
      return result;
    };
  });
  window.addEventListener('popstate', post);
})();
true;`;

/** A sign-in on the pages of another service, or on the chat server's own. */
export function AuthenticationWebView({ navigation, route }: ScreenProps<'AuthenticationWebView'>) {
  const { url, authType, ssoToken } = route.params;
  const [isLoading, setLoading] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  // React keeps the first result, so the watch and the server it was begun with stay the same
  // through re-renders. Made in the body, a new watch would replace it each time, and a pending
  // answer would be left with the old one.
  const [watch] = useState(() => {
    const { server } = store.getState().server;
    return followSignIn({ authType, server, ssoToken }, (credentials) => {
      // The user is still here: closing the screen ends the watch.
      logInWith(wantLogin(), server, credentials);
      navigation.pop();
    });
  });
  // An answer may still be waiting out its quiet time when the screen goes; without this it would
  // log in and pop whichever screen came next.
  useEffect(() => () => watch.stop(), [watch]);

  useLayoutEffect(() => {
    navigation.setOptions({
      title: authType === 'oauth' ? 'OAuth' : 'SSO',
      headerLeft: () => <HeaderButton.CloseModal navigation={navigation} testID="authentication-close" />,
    });
  }, [navigation, authType]);

  // The check stands after the hooks, since React needs them to run in the same order on each
  // render.
  if (!signIn.Page) return null;
  return (
    <View style={styles.screen} testID="authentication-view">
      <ThemedStatusBar />
      {hasFailed ? (
        <TryAgain onPress={() => setFailed(false)} />
      ) : (
        <signIn.Page
          url={url}
          script={authType === 'iframe' ? MESSAGES_TO_ADDRESS : undefined}
          onAddress={watch.onAddress}
          onLoading={setLoading}
          onFailure={() => setFailed(true)}
        />
      )}
      {isLoading ? (
        <View style={StyleSheet.absoluteFill} pointerEvents="none">
          <LoadingIndicator size="large" />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
});
