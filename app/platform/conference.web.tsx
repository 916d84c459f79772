import type { Conference, ConferenceCall, ConferenceViewProps } from './conference.types';
import { frameSandbox } from './frameSandbox';

/** Conference servers take these from the fragment, which is not sent over the network. */
function pageAddress({ url, onlyAudio, user }: ConferenceCall): string {
  const options = {
    ...(user.displayName && { 'userInfo.displayName': user.displayName }),
    'userInfo.avatarURL': user.avatar,
    ...(onlyAudio && { 'config.startAudioOnly': true }),
  };
  const fragment = Object.entries(options).map(
    ([name, value]) => `${name}=${encodeURIComponent(JSON.stringify(value))}`,
  );
  return `${url}#${fragment.join('&')}`;
}

/** The conference server's own page. */
function Frame({ call, isStarted, onConferenceJoined }: ConferenceViewProps) {
  if (!isStarted) return null;
  const address = new URL(call.url);
  const devices = [
    'microphone',
    'autoplay',
    ...(call.onlyAudio ? [] : ['camera', 'display-capture', 'fullscreen']),
  ];
  return (
    <iframe
      src={pageAddress(call)}
      title={call.title}
      sandbox={frameSandbox(address)}
      allow={devices.map((device) => `${device} ${address.origin}`).join('; ')}
      referrerPolicy="no-referrer"
      onLoad={onConferenceJoined}
      style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', border: 0 }}
    />
  );
}

export const conference: Conference | null = { View: Frame, canHangUp: false };
