/*
 * Runs the voice player against fake audio players and checks what `read` gives back after
 * presses, status reports and app events. The tests share `players`, filled in the order of
 * loading, so `players[0]` is the first clip that a test loads. Statuses sent through `report`
 * reach the listener that the voice player itself added, without any waiting.
 */
import { createAudioPlayer, setIsAudioActiveAsync } from 'expo-audio';

import { AppEventEmitter } from '@/lib/appEvents';

import { voicePlayer } from './voicePlayer';

// Jest lifts this above the imports, so the voice player gets the fakes too. `setAudioModeAsync`
// has to return a promise, as `play` calls `catch` on it.
jest.mock('expo-audio', () => ({
  createAudioPlayer: jest.fn(),
  setAudioModeAsync: async () => {},
  setIsAudioActiveAsync: jest.fn(async () => {}),
}));

type Status = Partial<{
  currentTime: number;
  duration: number;
  timeControlStatus: string;
  didJustFinish: boolean;
  error: unknown;
}>;

/**
 * Keeps only the listener added last, which is enough as `load` adds one for each player. `seekTo`
 * returns a promise because its callers chain `catch`.
 */
function makePlayer() {
  let listener: (status: Status) => void = () => {};
  return {
    play: jest.fn(),
    pause: jest.fn(),
    remove: jest.fn(),
    release: jest.fn(),
    seekTo: jest.fn(async () => {}),
    addListener: (_: string, added: typeof listener) => {
      listener = added;
    },
    report: (status: Status) => listener(status),
  };
}

let players: ReturnType<typeof makePlayer>[];
beforeEach(() => {
  // The loaded clip outlives a test: if 'a' were still there, the next `play('a')` would reuse its
  // player and `players` would stay empty.
  voicePlayer.unload();
  players = [];
  jest.mocked(createAudioPlayer).mockImplementation(() => {
    players.push(makePlayer());
    return players.at(-1) as never;
  });
});

it('silences one clip for the next, whatever the first still reports', () => {
  voicePlayer.play('a', 'blob:a');
  voicePlayer.play('b', 'blob:b');
  expect(players[0]!.remove).toHaveBeenCalled();
  players[0]!.report({ didJustFinish: true });
  expect(voicePlayer.read('a').isPlaying).toBe(false);
  expect(voicePlayer.read('b').isPlaying).toBe(true);
});

it('rests after its end and plays the same clip from its start without loading it again', () => {
  voicePlayer.play('a', 'blob:a');
  players[0]!.report({ currentTime: 3, duration: 4 });
  expect(voicePlayer.read('a')).toEqual({ isPlaying: true, position: 3, duration: 4 });
  // An endless duration is not taken over, so the 4 seconds reported before remain.
  players[0]!.report({ currentTime: 4, duration: Infinity, didJustFinish: true });
  expect(voicePlayer.read('a')).toEqual({ isPlaying: false, position: 0, duration: 4 });
  expect(players[0]!.seekTo).toHaveBeenLastCalledWith(0);
  voicePlayer.play('a', 'blob:a');
  expect(players).toHaveLength(1);
  expect(players[0]!.play).toHaveBeenCalledTimes(2);
});

// A position of 3 counts as heard, so `onFailure` stays silent; with no report the position is
// still 0 and it is called once.
it.each([
  ['that was heard', [{ currentTime: 3, duration: 4 }], 0],
  ['of which nothing can be heard', [], 1],
])('loads a broken clip %s again, and tells where it is no use', (_, heard, told) => {
  const onFailure = jest.fn();
  voicePlayer.play('a', 'blob:a', onFailure);
  heard.forEach((status) => players[0]!.report(status));
  players[0]!.report({ error: 'broken' });
  expect(voicePlayer.read('a').isPlaying).toBe(false);
  expect(onFailure).toHaveBeenCalledTimes(told);
  voicePlayer.play('a', 'blob:a', onFailure);
  expect(players).toHaveLength(2);
});

// The end begins a tenth of a second early, here after 3.9 seconds: a pause at 2 unloads the clip,
// one at 4 does not.
it.each([
  ['is let go where an iPhone has paused it, which would go on by itself', 2, 1],
  ['stays loaded at its end, before which an iPhone tells of a pause too', 4, 0],
])('%s', (_, currentTime, released) => {
  voicePlayer.play('a', 'blob:a');
  // Only a clip whose position is past 0 can count as interrupted, so it has to get going first.
  players[0]!.report({ currentTime: 1, duration: 4, timeControlStatus: 'playing' });
  players[0]!.report({ currentTime, duration: 4, timeControlStatus: 'paused' });
  expect(players[0]!.release).toHaveBeenCalledTimes(released);
  expect(voicePlayer.read('a').isPlaying).toBe(!released);
});

it('begins once an iPhone has given the sound back to other apps: it would fall silent with the clip before', async () => {
  jest.useFakeTimers();
  let finish = () => {};
  jest.mocked(setIsAudioActiveAsync).mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  voicePlayer.play('a', 'blob:a');
  voicePlayer.stop();
  jest.advanceTimersByTime(1000);
  jest.useRealTimers();
  voicePlayer.play('a', 'blob:a');
  // Lets waiting promise callbacks run. Real timers must be back by now, or this would never
  // resolve.
  await new Promise(setImmediate);
  expect(players[0]!.play).toHaveBeenCalledTimes(1);
  finish();
  await new Promise(setImmediate);
  expect(players[0]!.play).toHaveBeenCalledTimes(2);
});

it('ends with the message that it hung on, not with another', () => {
  voicePlayer.play('a', 'blob:a');
  AppEventEmitter.emit('MEDIA_REMOVED', { urls: ['b'] });
  expect(voicePlayer.read('a').isPlaying).toBe(true);
  AppEventEmitter.emit('MEDIA_REMOVED', { urls: ['b', 'a'] });
  expect(voicePlayer.read('a').isPlaying).toBe(false);
  expect(players[0]!.remove).toHaveBeenCalled();
});

it('is silent behind the screen lock', () => {
  voicePlayer.play('a', 'blob:a');
  AppEventEmitter.emit('LOCAL_AUTHENTICATE', { submit() {}, hasBiometry: false });
  expect(players[0]!.pause).toHaveBeenCalled();
  expect(voicePlayer.read('a').isPlaying).toBe(false);
});
