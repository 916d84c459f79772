import type { ComponentType } from 'react';

export type ConferenceCall = {
  /** Address of the conference; it may carry a token that lets the user in. */
  url: string;
  onlyAudio: boolean;
  /** Names the conference to a screen reader. */
  title: string;
  user: { displayName?: string; avatar: string };
};

export type ConferenceViewProps = {
  call: ConferenceCall;
  /** The user joins when this becomes true, and leaves when the view goes. */
  isStarted: boolean;
  onConferenceJoined: () => void;
  /** There is no way to the conference. */
  onConferenceMissing: () => void;
  onConferenceTerminated: () => void;
};

/** Video and voice calls as the conference service of this platform shows them. */
export type Conference = {
  /** Fills its place. */
  View: ComponentType<ConferenceViewProps>;
  /** The view says when the user has hung up in it. Where it can't, the app has a button for that. */
  canHangUp: boolean;
};
