import { useRef } from 'react';
import { WebView } from 'react-native-webview';

import type { WebPage as Contract, WebPageProps } from './webPage.types';

function Page({ url, scriptFor, onFailure }: WebPageProps) {
  const view = useRef<WebView>(null);
  return (
    <WebView
      ref={view}
      source={{ uri: url }}
      onError={onFailure}
      onLoadEnd={({ nativeEvent }) => {
        const script = scriptFor(nativeEvent.url);
        // iOS complains of a script whose last value it can't hand back.
        if (script) view.current?.injectJavaScript(`${script}\ntrue;`);
      }}
      // Without a listener the page has nobody to post to.
      onMessage={() => {}}
    />
  );
}

export const WebPage: Contract = Page;
