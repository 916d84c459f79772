import { useEffect, useRef, useState } from 'react';
import { Platform, StyleSheet } from 'react-native';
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

function originOf(address: string): string | undefined {
  try {
    return new URL(address).origin;
  } catch {
    return undefined;
  }
}

function Page({ url, takesBack, onLoad, onMessage, onFailure }: WebAppProps) {
  const view = useRef<WebView>(null);
  const [hasPast, setHasPast] = useState(false);
  const [round, setRound] = useState(0);
  const { origin } = new URL(url);
  const post: Post = (text) => view.current?.injectJavaScript(postScript(origin, text));

  // To save memory the system ends pages that the user has left, and the view stays blank.
  const openAnew = () => {
    setHasPast(false);
    setRound((count) => count + 1);
  };

  useEffect(() => {
    if (!takesBack || !hasPast) return undefined;
    const subscription = system.onBackPress(() => {
      view.current?.goBack();
      return true;
    });
    return () => subscription.remove();
  }, [takesBack, hasPast]);

  return (
    <WebView
      key={round}
      ref={view}
      source={{ uri: url }}
      style={styles.page}
      automaticallyAdjustContentInsets={false}
      onNavigationStateChange={({ canGoBack }) => setHasPast(canGoBack)}
      onError={onFailure}
      onContentProcessDidTerminate={openAnew}
      onRenderProcessGone={openAnew}
      onLoadEnd={({ nativeEvent }) => {
        if (originOf(nativeEvent.url) === origin) onLoad(post);
      }}
      onMessage={({ nativeEvent }) => {
        if (originOf(nativeEvent.url) === origin) onMessage(nativeEvent.data, post);
      }}
    />
  );
}

const styles = StyleSheet.create({ page: { backgroundColor: 'transparent' } });

export const WebApp: Contract = Page;
