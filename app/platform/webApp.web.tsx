/*
 * Shows the web application in a sandboxed frame and exchanges texts with it. A message is passed
 * on only if both its window and its origin are the frame's. Answers name that origin too, so the
 * browser drops them if another site's page has taken its place.
 */
import { useEffect, useEffectEvent, useRef } from 'react';

import { frameSandbox } from './frameSandbox';
import type { Post, WebApp as Contract, WebAppProps } from './webApp.types';

function Frame({ url, title, onLoad, onMessage, onFailure }: WebAppProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const hasLoaded = useRef(false);
  const address = new URL(url);
  const { origin } = address;
  const post: Post = (text) => frame.current?.contentWindow?.postMessage(text, origin);

  const receive = useEffectEvent((event: MessageEvent) => {
    const isFromPage = event.source === frame.current?.contentWindow && event.origin === origin;
    if (isFromPage && typeof event.data === 'string') onMessage(event.data, post);
  });
  useEffect(() => {
    const listener = (event: MessageEvent) => receive(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  // A frame doesn't tell that its server can't be reached.
  const fail = useEffectEvent(onFailure);
  useEffect(() => {
    let isShown = true;
    // In this mode any status the server answers with resolves, so a 502 is no failure here. The
    // flag keeps a late result from reaching a frame that is gone or has another address.
    fetch(url, { mode: 'no-cors', credentials: 'omit' }).catch(() => isShown && fail());
    return () => {
      isShown = false;
    };
  }, [url]);

  return (
    <iframe
      ref={frame}
      src={url}
      title={title}
      sandbox={frameSandbox(address, 'modals', 'downloads', 'popups-to-escape-sandbox')}
      referrerPolicy="no-referrer"
      onLoad={() => {
        // Whose page it is a browser doesn't tell. A page of the application changes only the part behind "#".
        onLoad(post, !hasLoaded.current);
        // Set after the call, so the first load passes true and later ones false.
        hasLoaded.current = true;
      }}
      style={{ flex: 1, width: '100%', border: 0 }}
    />
  );
}

export const WebApp: Contract = Frame;
