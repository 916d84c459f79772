import { files } from './files';
import type { Recorder } from './recorder.types';

/** What browsers can record. Every phone plays AAC, so that comes first where it can be had. */
const FORMATS = [
  { mimeType: 'audio/mp4;codecs=mp4a.40.2', extension: 'm4a' },
  { mimeType: 'audio/webm;codecs=opus', extension: 'webm' },
  { mimeType: 'audio/ogg;codecs=opus', extension: 'ogg' },
  { mimeType: 'audio/mp4', extension: 'm4a' },
];

/** The codec told after it is not part of what servers compare. */
const bareType = (mimeType: string) => mimeType.split(';')[0]!;

/** Speech needs no more. */
const BITS_PER_SECOND = 32_000;

async function openMicrophone() {
  try {
    // Without a secure connection a browser has no devices at all.
    return await navigator.mediaDevices?.getUserMedia({ audio: true });
  } catch (error) {
    if (error instanceof DOMException && error.name === 'NotAllowedError') return undefined;
    throw error;
  }
}

export const recorder: Recorder = {
  async start() {
    const microphone = await openMicrophone();
    if (!microphone) return undefined;
    const release = () => microphone.getTracks().forEach((track) => track.stop());

    try {
      const format = FORMATS.find(({ mimeType }) => MediaRecorder.isTypeSupported(mimeType));
      if (!format) throw new Error('No format to record in');
      const { mimeType, extension } = format;
      const machine = new MediaRecorder(microphone, { mimeType, audioBitsPerSecond: BITS_PER_SECOND });
      const pieces: Blob[] = [];
      machine.ondataavailable = ({ data }) => pieces.push(data);
      const ended = new Promise<void>((resolve) => {
        machine.onstop = () => resolve();
      });
      const started = new Promise<void>((resolve, reject) => {
        machine.onstart = () => resolve();
        machine.onerror = () => reject(new Error('The recording failed'));
      });
      machine.start();
      await started;

      const stop = async () => {
        if (machine.state !== 'inactive') machine.stop();
        await ended;
        release();
      };
      return {
        async finish() {
          await stop();
          const name = `${crypto.randomUUID()}.${extension}`;
          const type = bareType(mimeType);
          return files.keep({ uri: '', content: new Blob(pieces, { type }), name, type });
        },
        cancel: stop,
      };
    } catch (error) {
      release();
      throw error;
    }
  },
};
