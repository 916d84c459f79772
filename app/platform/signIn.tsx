/*
 * Shows sign-in pages inside the app, in a WebView that reports to its caller through callbacks.
 * Navigation and posted messages both end in `onAddress`, so the caller follows the sign-in by
 * addresses alone, while the start and end of loading feed `onLoading`.
 */
import { Platform } from 'react-native';
import { WebView } from 'react-native-webview';

import type { SignIn, SignInPageProps } from './signIn.types';

/** Providers turn away what doesn't call itself a browser. */
const USER_AGENT = Platform.select({
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 10_3_1 like Mac OS X) AppleWebKit/603.1.30 (KHTML, like Gecko) Version/10.0 Mobile/14E304 Safari/602.1',
  default:
    'Mozilla/5.0 (Linux; Android 6.0.1; SM-G920V Build/MMB29K) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/52.0.2743.98 Mobile Safari/537.36',
});

/**
 * Of a posted message only the address of its page is passed on; its data is dropped.
 */
function Page({ url, script, onAddress, onLoading, onFailure }: SignInPageProps) {
  return (
    <WebView
      source={{ uri: url }}
      userAgent={USER_AGENT}
      injectedJavaScriptBeforeContentLoaded={script}
      onNavigationStateChange={(state) => onAddress(state.url)}
      onMessage={({ nativeEvent }) => onAddress(nativeEvent.url)}
      onLoadStart={() => onLoading(true)}
      onLoadEnd={() => onLoading(false)}
      onError={onFailure}
      // On iOS the cookies are then kept where `cookies.clear` reaches them.
      sharedCookiesEnabled
      incognito={Platform.OS === 'ios'}
    />
  );
}

export const signIn: SignIn = { callback: 'zentrel://auth', Page, windows: null };
