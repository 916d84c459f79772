import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { voice } from './voice';

interface Recording {
  name: string;
  type: string;
  content: Buffer;
}

/** Both voices have one file name, as the recorders of many apps give it. */
const recordings: Record<string, () => Recording> = {
  voice4: () => ({ name: 'voice.wav', type: 'audio/wav', content: voice(4, 118) }),
  voice7: () => ({ name: 'voice.wav', type: 'audio/wav', content: voice(7, 205) }),
  sunrise: () => ({
    name: '日出曲线实拍.mp4',
    type: 'video/mp4',
    content: readFileSync(join(__dirname, 'sunrise.mp4')),
  }),
};

const made = new Map<string, Recording>();

/** A voice or video recording by its name in conversations, if it is one; each is made once. */
export function findRecording(key: string): Recording | undefined {
  const recording = made.get(key) ?? (Object.hasOwn(recordings, key) ? recordings[key]?.() : undefined);
  if (recording) made.set(key, recording);
  return recording;
}
