/*
 * Shows a conference in a frame, with the user's details and options in the address. Nothing is
 * framed until the call is started. When the frame has loaded, a separate request finds out
 * whether the server answers, and the view reports the conference as joined or missing.
 */
import { useEffect, useRef } from 'react';

import type { Conference, ConferenceCall, ConferenceViewProps } from './conference.types';
import { frameSandbox } from './frameSandbox';

/** Conference servers take these from the fragment, which is not sent over the network. */
function pageAddress({ url, onlyAudio, user }: ConferenceCall): string {
  const options = {
    ...(user.displayName && { 'userInfo.displayName': user.displayName }),
    'userInfo.avatarURL': user.avatar,
    ...(onlyAudio && { 'config.startAudioOnly': true }),
  };
  // Each value becomes JSON first and is then percent-encoded: the name Ann gives
  // userInfo.displayName=%22Ann%22.
  const fragment = Object.entries(options).map(
    ([name, value]) => `${name}=${encodeURIComponent(JSON.stringify(value))}`,
  );
  return `${url}#${fragment.join('&')}`;
}

/** Frames don't tell whether they show their page or the browser's own, which says that it can't be had. */
async function isReachable({ origin, pathname }: URL): Promise<boolean> {
  const request = {
    mode: 'no-cors',
    cache: 'no-store',
    credentials: 'omit',
    referrerPolicy: 'no-referrer',
  } as const;
  // The query, which may carry a token, is left out. An error status still counts as reachable,
  // since fetch rejects only when no answer comes.
  return fetch(origin + pathname, request).then(
    () => true,
    () => false,
  );
}

/** The conference server's own page. */
function Frame({ call, isStarted, onConferenceJoined, onConferenceMissing }: ConferenceViewProps) {
  const isShown = useRef(true);
  useEffect(() => {
    // Set again here because React's strict mode runs the cleanup once and then the effect anew,
    // on the same ref.
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);
  if (!isStarted) return null;
  const address = new URL(call.url);
  const devices = [
    'microphone',
    'autoplay',
    ...(call.onlyAudio ? [] : ['camera', 'display-capture', 'fullscreen']),
  ];
  const onLoad = async () => {
    // The view may go during this wait; its callbacks are then left alone.
    const isThere = await isReachable(address);
    if (!isShown.current) return;
    if (isThere) onConferenceJoined();
    else onConferenceMissing();
  };
  return (
    <iframe
      src={pageAddress(call)}
      title={call.title}
      sandbox={frameSandbox(address)}
      allow={devices.map((device) => `${device} ${address.origin}`).join('; ')}
      referrerPolicy="no-referrer"
      onLoad={() => void onLoad()}
      style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', border: 0 }}
    />
  );
}

export const conference: Conference | null = { View: Frame, canHangUp: false };
