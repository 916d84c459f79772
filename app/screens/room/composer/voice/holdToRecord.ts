import { events, logEvent } from '@/lib/log';
import type { KeptFile } from '@/platform/files.types';
import { recorder } from '@/platform/recorder';
import type { Recording } from '@/platform/recorder.types';
import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';

const SHORTEST = 2_000;
const LONGEST = 60_000;
const TICK = 200;
/** A microphone that takes longer to open has most likely asked its user first. */
const UNASKED = 1_000;

type Hold = {
  /** How it ended: by the finger, or because the user left. */
  end?: 'released' | 'cancelled';
  recording?: Recording;
  since: number;
  clock?: ReturnType<typeof setInterval>;
};

type Listener = {
  /** The whole seconds recorded so far; undefined when no recording runs. */
  onSeconds: (seconds: number | undefined) => void;
  onFinish: (file: KeptFile, seconds: number) => void;
  onTooShort: () => void;
  /** The microphone may not be used. */
  onRefused: () => void;
  /** Nothing could be recorded, or what was said is lost. */
  onFailed: (error: unknown) => void;
};

/** Records while the user holds a bar. One hold ends before the next begins, and ending it twice changes nothing. */
export function createHoldToRecord() {
  let current: Hold | undefined;
  let listener: Listener | undefined;

  const letGo = (hold: Hold, end: Hold['end']) => {
    hold.end = end;
    clearInterval(hold.clock);
    listener?.onSeconds(undefined);
  };

  async function press() {
    if (current) return;
    const hold: Hold = { since: 0 };
    current = hold;
    const pressed = Date.now();
    logEvent(events.ROOM_AUDIO_RECORD);
    // The microphone would hear it.
    voicePlayer.stop();
    try {
      const recording = await recorder.start();
      if (!recording) listener?.onRefused();
      if (recording && !hold.end) {
        hold.recording = recording;
        hold.since = Date.now();
        listener?.onSeconds(0);
        hold.clock = setInterval(() => {
          const length = Date.now() - hold.since;
          if (length > LONGEST) void release();
          else listener?.onSeconds(Math.floor(length / 1000));
        }, TICK);
        return;
      }
      // Ended while the microphone was opening, as by a mere touch. Whoever let go to allow it knows why.
      const isTouch = hold.end === 'released' && Date.now() - pressed <= UNASKED;
      if (recording && isTouch) listener?.onTooShort();
      await recording?.cancel();
    } catch (error) {
      logEvent(events.ROOM_AUDIO_RECORD_F);
      if (!hold.end) listener?.onFailed(error);
    }
    current = undefined;
  }

  async function release() {
    const hold = current;
    if (!hold || hold.end) return;
    letGo(hold, 'released');
    if (!hold.recording) return;
    const length = Math.min(Date.now() - hold.since, LONGEST);
    logEvent(events.ROOM_AUDIO_FINISH);
    try {
      if (length >= SHORTEST) listener?.onFinish(await hold.recording.finish(), Math.floor(length / 1000));
      else {
        listener?.onTooShort();
        await hold.recording.cancel();
      }
    } catch (error) {
      logEvent(events.ROOM_AUDIO_FINISH_F);
      if (length >= SHORTEST) listener?.onFailed(error);
    }
    current = undefined;
  }

  /** Ends a recording that nobody will send. */
  async function cancel() {
    const hold = current;
    if (!hold || hold.end) return;
    letGo(hold, 'cancelled');
    if (!hold.recording) return;
    logEvent(events.ROOM_AUDIO_CANCEL);
    await hold.recording.cancel().catch(() => logEvent(events.ROOM_AUDIO_CANCEL_F));
    current = undefined;
  }

  return {
    press,
    release,
    cancel,
    listen(next: Listener) {
      listener = next;
    },
  };
}
