/*
 * Imitates audio playback and recording with flags in memory: nothing is really played, and a
 * recording is a file with a fixed word in it. The app drives it through `module` and `classes`,
 * while `sound` lets a test look at the result and cause disturbances from outside. All three
 * share the sets of players and recorders and the flag that says who has the sound. A player or
 * recorder has to go through `create` first, since that sets the `native` state which the other
 * methods read.
 */
import { randomUUID } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

import { toUri } from './fileAddress';
import type { Foreign, Phone } from './phone';
import type { Answers } from './systemModules';

type Player = { emit: (event: string, ...args: unknown[]) => void; native: PlayerState };
/**
 * `wasPlaying` marks a player that was stopped from outside while it played, so that `comeBack`
 * can start it again. `keepsSession` exempts a player from giving the sound back when it pauses.
 */
type PlayerState = { source: unknown; isPlaying: boolean; wasPlaying: boolean; keepsSession: boolean };
type AudioMode = { allowsRecording?: boolean; interruptionMode?: string };
type Recorder = { native: { file: string; isRecording: boolean } };

export type Sound = {
  /** Everything that is heard. */
  heard: () => unknown[];
  /** Players that take up memory. */
  countPlayers: () => number;
  /** Whether an iPhone keeps other apps' sound away. */
  isOurs: () => boolean;
  unplugHeadphones: () => void;
  /** A call has it from now on: nothing is recorded. */
  takeMicrophone: () => void;
  leave: () => void;
  comeBack: () => void;
};

/** How long iOS waits before it looks whether anything still plays. */
const LOOK_DELAY = 100;
/** How long it takes to give the sound to another app. */
const HANDOVER = 30;

/** What expo-audio does with players and recorders that take no time. */
export function createSound(phone: Phone): { sound: Sound; module: Answers[string]; classes: Answers } {
  const isIOS = phone.platform === 'ios';
  /** Those that the module knows, which it pauses and lets go on by itself. */
  const known = new Set<Player>();
  // Players that are not released yet. One that was removed but not released stays here: it still
  // counts, and is still heard if it was playing.
  const alive = new Set<Player>();
  const recorders = new Set<Recorder>();
  let isOurs = false;
  let hasCall = false;

  // On iOS, losing the sound in the middle of a recording is refused. The check runs only at the
  // moment of loss, so a recorder must have stopped before this is called with false.
  const setOurs = (next: boolean) => {
    isOurs = next;
    if (next || !isIOS) return;
    for (const { native } of recorders)
      if (native.isRecording) phone.refuse('The recording lost the microphone after its first moment');
  };

  // The flag changes before the event goes out, so a listener that reads `playing` gets the new
  // value.
  function setPlaying(player: Player, isPlaying: boolean) {
    player.native.isPlaying = isPlaying;
    const status = {
      playing: isPlaying,
      timeControlStatus: isPlaying ? 'playing' : 'paused',
      isLoaded: true,
      currentTime: 1,
      duration: 5,
      didJustFinish: false,
    };
    phone.guard(() => player.emit('playbackStatusUpdate', phone.copy(status)))();
  }

  // Reaches known players only, and marks just those that were playing, so one that was already
  // silent gets no event.
  function pauseAll() {
    for (const player of known) {
      if (!player.native.isPlaying) continue;
      player.native.wasPlaying = true;
      setPlaying(player, false);
    }
  }

  // Looks when the delay is over, not at the pause. If one player pauses at 0 ms and another
  // starts at 50 ms, the look at 100 ms finds it playing and the sound stays. A recording doesn't
  // count as playing: one that runs at 100 ms loses the sound and is refused.
  const giveBackSoon = () =>
    void setTimeout(() => {
      if (![...known].some(({ native }) => native.isPlaying)) setOurs(false);
    }, LOOK_DELAY);

  const recordings = path.join(phone.storage.folder, 'cache', isIOS ? 'ExpoAudio' : 'Audio');
  return {
    sound: {
      heard: () => [...alive].filter(({ native }) => native.isPlaying).map(({ native }) => native.source),
      countPlayers: () => alive.size,
      isOurs: () => isOurs,
      unplugHeadphones: pauseAll,
      takeMicrophone: () => void (hasCall = true),
      // Players pause first, so their events go out before the phone is told that the app has
      // left.
      leave() {
        pauseAll();
        phone.leave();
      },
      comeBack() {
        for (const player of known) {
          if (player.native.wasPlaying) setPlaying(player, true);
          // The mark is cleared for each known player, so one pause leads to one restart at most.
          player.native.wasPlaying = false;
        }
        phone.comeBack();
      },
    },
    module: {
      setAudioModeAsync: async ({ allowsRecording, interruptionMode }: AudioMode) => {
        if (!isIOS) return;
        if (interruptionMode !== 'doNotMix') phone.refuse('Music of other apps goes on under what is heard');
        if (allowsRecording) return;
        // A mode without recording ends what runs, also where `allowsRecording` is left out. With
        // the flags down, the sound can then be given back without a refusal.
        for (const { native } of recorders) native.isRecording = false;
      },
      async setIsAudioActiveAsync(isActive: boolean) {
        if (!isIOS) phone.refuse('Android plays nothing any more until that is taken back');
        if (!isActive) pauseAll();
        // Ownership changes only after the wait, so a caller that doesn't await this still finds
        // the old owner for 30 ms.
        await wait(HANDOVER);
        setOurs(isActive);
      },
    },
    classes: {
      AudioPlayer: {
        create(player: Player, source: unknown, _interval: number, keepsSession: boolean) {
          player.native = { source, isPlaying: false, wasPlaying: false, keepsSession };
          known.add(player);
          alive.add(player);
          phone.played.push(source);
        },
        play(player: Player) {
          setOurs(true);
          setPlaying(player, true);
        },
        pause(player: Player) {
          setPlaying(player, false);
          // Android keeps the sound after a pause; only iOS looks whether to give it back.
          if (isIOS && !player.native.keepsSession) giveBackSoon();
        },
        // Takes the player out of reach of `pauseAll` and `comeBack` but doesn't pause it. Memory
        // is freed by `release` alone.
        remove: (player: Player) => void known.delete(player),
        release(player: Player) {
          known.delete(player);
          alive.delete(player);
        },
        seekTo: async () => {},
        get: {
          playing: ({ native }: Player) => native.isPlaying,
          isLoaded: () => true,
          duration: () => 5,
          currentTime: () => 0,
        },
      },
      AudioRecorder: {
        create(recorder: Recorder) {
          const file = path.join(recordings, `recording-${randomUUID()}.aac`);
          recorder.native = { file, isRecording: false };
          recorders.add(recorder);
        },
        prepareToRecordAsync: async () => setOurs(true),
        record({ native }: Recorder) {
          // The storage has a cache folder but not this one inside it, so it is made on demand;
          // `recursive` also lets a second recording find it there.
          mkdirSync(path.dirname(native.file), { recursive: true });
          writeFileSync(native.file, 'sound');
          native.isRecording = true;
        },
        async stop({ native }: Recorder) {
          native.isRecording = false;
          if (isIOS) return undefined;
          // During a call the spread of `false` adds no key, so the result has no `url` at all.
          return { isRecording: false, ...(!hasCall && { url: toUri(native.file) }) };
        },
        release: (recorder: Recorder) => void recorders.delete(recorder),
        get: {
          // The address is fixed at creation, but no file stands there until `record` has run.
          uri: ({ native }: Recorder) => toUri(native.file),
          isRecording: ({ native }: Recorder) => native.isRecording,
          currentTime: () => 2,
        } satisfies Record<string, (recorder: Recorder) => Foreign>,
      },
    },
  };
}
