import { setIsAudioActiveAsync } from 'expo-audio';
import { Platform } from 'react-native';

/** A clip may follow another, or a recording a clip: the user's music needn't start in between. */
const PAUSE = 500;

let users = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
let givingBack: Promise<void> | undefined;

function giveBack() {
  givingBack = setIsAudioActiveAsync(false)
    // A call may have taken it already.
    .catch(() => {})
    .finally(() => (givingBack = undefined));
}

/**
 * While an iPhone plays or records for the app, other apps are silent, and go on once it gives the sound back. Left to
 * itself, the player does so as soon as nothing plays, under a recording too.
 */
export const soundSession = {
  /** Keeps the sound for a player or a recording; answers what ends that, once. */
  hold(): () => void {
    if (Platform.OS !== 'ios') return () => {};
    users++;
    clearTimeout(timer);
    let isHeld = true;
    return () => {
      if (!isHeld) return;
      isHeld = false;
      if (--users === 0) timer = setTimeout(giveBack, PAUSE);
    };
  },

  /** To be waited for before anything plays or records: it would fall silent at once. */
  givingBack: () => givingBack,
};
