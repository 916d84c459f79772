import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Linking, Platform, StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';

import { system } from './system';
import type { Post, WebApp as Contract, WebAppProps } from './webApp.types';

/** Where pages in a web view listen for messages. */
const LISTENER = Platform.OS === 'android' ? 'document' : 'window';

/** The page may have been left since the script was sent, so the script looks where it runs. */
const postScript = (origin: string, text: string) =>
  `if (location.origin === ${JSON.stringify(origin)})
  ${LISTENER}.dispatchEvent(new MessageEvent('message', { data: ${JSON.stringify(text)} }));
true;`;

/** Frames within a page may hold the latter. */
const STAYS_INSIDE = /^(https?|about):/i;

function originOf(address: string): string | undefined {
  try {
    return new URL(address).origin;
  } catch {
    return undefined;
  }
}

function Page({ url, storing, isInFront, onLoad, onMessage, onFile, onFailure }: WebAppProps) {
  const view = useRef<WebView>(null);
  const [hasPast, setHasPast] = useState(false);
  const [round, setRound] = useState(0);
  const isRefused = useRef(false);
  const { origin } = new URL(url);
  const post: Post = (text) => view.current?.injectJavaScript(postScript(origin, text));

  // To save memory the system ends pages that the user has left, and the view stays blank.
  const openAnew = () => {
    setHasPast(false);
    setRound((count) => count + 1);
  };

  const goBack = useEffectEvent(() => {
    if (!isInFront()) return false;
    view.current?.goBack();
    return true;
  });
  useEffect(() => {
    if (!hasPast) return undefined;
    const subscription = system.onBackPress(() => goBack());
    return () => subscription.remove();
  }, [hasPast]);

  // The view itself would ask first whether any app can, which the system denies for most.
  const leadsInside = ({ url: next }: { url: string }) => {
    if (STAYS_INSIDE.test(next)) return true;
    if (isInFront()) Linking.openURL(next).catch(() => {});
    return false;
  };

  return (
    <WebView
      key={round}
      ref={view}
      source={{ uri: url }}
      style={styles.page}
      automaticallyAdjustContentInsets={false}
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={leadsInside}
      // A second window would be drawn nowhere.
      setSupportMultipleWindows={false}
      downloadingMessage={storing.begun}
      lackPermissionToDownloadMessage={storing.denied}
      onFileDownload={({ nativeEvent }) => onFile(nativeEvent.downloadUrl)}
      onNavigationStateChange={({ canGoBack }) => setHasPast(canGoBack)}
      onHttpError={() => {
        isRefused.current = true;
      }}
      onError={onFailure}
      onContentProcessDidTerminate={openAnew}
      onRenderProcessGone={openAnew}
      onLoadEnd={({ nativeEvent }) => {
        const isFromOrigin = originOf(nativeEvent.url) === origin;
        onLoad(isFromOrigin ? post : undefined, isFromOrigin && !isRefused.current);
        isRefused.current = false;
      }}
      onMessage={({ nativeEvent }) => {
        if (originOf(nativeEvent.url) === origin) onMessage(nativeEvent.data, post);
      }}
    />
  );
}

const styles = StyleSheet.create({ page: { backgroundColor: 'transparent' } });

export const WebApp: Contract = Page;
