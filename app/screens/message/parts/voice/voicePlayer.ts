import { type AudioPlayer, type AudioStatus, createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import { useSyncExternalStore } from 'react';
import { AppState, Platform } from 'react-native';

import { AppEventEmitter } from '@/lib/appEvents';
import { device } from '@/platform/device';
import { soundSession } from '@/platform/soundSession';

/** Often enough for the mark to glide, in milliseconds. */
const STEP = 100;

export type Playback = { isPlaying: boolean; /** In seconds. */ position: number; duration: number };
type Clip = {
  id: string;
  player: AudioPlayer;
  playback: Playback;
  /** Gives the sound back to other apps. */
  letGo?: () => void;
  onFailure?: () => void;
};

const RESTING: Playback = { isPlaying: false, position: 0, duration: 0 };

/** One clip is loaded at a time, so two can never sound together. */
let clip: Clip | undefined;
const listeners = new Set<() => void>();

function update(owner: Clip, change: Partial<Playback>) {
  // A player that was replaced may still report its end.
  if (clip !== owner) return;
  owner.playback = { ...owner.playback, ...change };
  listeners.forEach((listener) => listener());
}

/** By unplugged headphones, a call or the user leaving the app. An iPhone tells no more of it, and of the end neither. */
const isInterrupted = ({ timeControlStatus, currentTime, duration }: AudioStatus) =>
  device.isIOS && timeControlStatus === 'paused' && !(duration > 0 && currentTime > duration - STEP / 1000);

function follow(owner: Clip, status: AudioStatus) {
  if (clip !== owner) return;
  const { currentTime, duration, didJustFinish, error } = status;
  // The recorded length may be missing in the file, which some players call endless.
  const known = Number.isFinite(duration) && duration > 0 ? { duration } : {};
  if (error) {
    const wasHeard = owner.playback.position > 0;
    // A broken player stays so: the next press is to make another.
    unload();
    if (!wasHeard) owner.onFailure?.();
  } else if (didJustFinish) {
    stopSound(owner);
    update(owner, known);
  } else if (owner.playback.isPlaying) {
    // When the app comes back it would go on aloud, even after a pause. What has not begun yet is paused too.
    if (owner.playback.position > 0 && isInterrupted(status)) unload();
    else update(owner, { ...known, position: currentTime });
  }
}

function stopSound(owner: Clip) {
  owner.player.pause();
  void owner.player.seekTo(0).catch(() => {});
  owner.letGo?.();
  update(owner, { isPlaying: false, position: 0 });
}

function load(id: string, uri: string): Clip {
  unload();
  const player = createAudioPlayer({ uri }, { updateInterval: STEP, keepAudioSessionActive: true });
  const loaded: Clip = { id, player, playback: RESTING };
  player.addListener('playbackStatusUpdate', (status) => follow(loaded, status));
  return loaded;
}

function unload() {
  const last = clip;
  clip = undefined;
  last?.player.pause();
  last?.player.remove();
  // On Android it would otherwise stay in memory.
  last?.player.release();
  last?.letGo?.();
  listeners.forEach((listener) => listener());
}

/** An iPhone that is just giving the sound to another app would silence the clip with it. */
async function begin(owner: Clip) {
  await soundSession.givingBack();
  if (clip === owner && owner.playback.isPlaying) owner.player.play();
}

/** How far a clip is; it rests unless it is the one that was played last. */
const read = (id: string): Playback => (clip?.id === id ? clip.playback : RESTING);

export const voicePlayer = {
  read,
  /** Plays a clip from its start and silences any other. The same clip is not loaded again. */
  play(id: string, uri: string, /** Nothing of it can be heard. */ onFailure?: () => void) {
    // A phone on silent still plays what the user asks to hear, and after a recording through the loudspeaker.
    // An iPhone would otherwise let the user's music go on under it.
    void setAudioModeAsync({
      playsInSilentMode: true,
      allowsRecording: false,
      interruptionMode: 'doNotMix',
    }).catch(() => {});
    if (clip?.id !== id) clip = load(id, uri);
    clip.onFailure = onFailure;
    clip.letGo?.();
    clip.letGo = soundSession.hold();
    update(clip, { isPlaying: true });
    if (soundSession.givingBack()) void begin(clip);
    else clip.player.play();
  },
  stop() {
    if (clip?.playback.isPlaying) stopSound(clip);
  },
  /** Goes on from another second of the clip, while it plays. */
  seek(id: string, position: number) {
    if (clip?.id !== id || !clip.playback.isPlaying) return;
    void clip.player.seekTo(position).catch(() => {});
    update(clip, { position });
  },
  /** Lets go of the clip: its place on the screen is left. */
  unload,
};

// In the background a phone only pauses it, and goes on aloud at the return, even hours later. A browser plays on.
if (Platform.OS !== 'web') AppState.addEventListener('change', (state) => state === 'background' && unload());
// Nothing is heard from behind the screen lock.
AppEventEmitter.on('LOCAL_AUTHENTICATE', voicePlayer.stop);
// With its message goes all that could end it.
AppEventEmitter.on('MEDIA_REMOVED', ({ urls }) => clip && urls.includes(clip.id) && unload());

const subscribe = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

export const usePlayback = (id: string): Playback => useSyncExternalStore(subscribe, () => read(id));
