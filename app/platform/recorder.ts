import {
  AudioModule,
  getRecordingPermissionsAsync,
  RecordingPresets,
  requestRecordingPermissionsAsync,
  setAudioModeAsync,
} from 'expo-audio';
import { randomUUID } from 'expo-crypto';
import { Platform } from 'react-native';

import { files } from './files';
import type { Recorder, Recording } from './recorder.types';
import { soundSession } from './soundSession';
import { beginTemporaryFiles } from './temporaryFiles';

const EXTENSION = '.aac';

function createMachine() {
  const { ios, sampleRate, numberOfChannels, bitRate } = RecordingPresets.LOW_QUALITY!;
  const format = Platform.select<object>({ ios, android: { outputFormat: 'aac_adts', audioEncoder: 'aac' } });
  const options = { extension: EXTENSION, sampleRate, numberOfChannels, bitRate, ...format };
  return new AudioModule.AudioRecorder(options);
}

async function mayRecord() {
  const { granted } = await getRecordingPermissionsAsync();
  return granted || (await requestRecordingPermissionsAsync()).granted;
}

const allowRecording = (allowsRecording: boolean) =>
  setAudioModeAsync({
    allowsRecording,
    playsInSilentMode: true,
    shouldPlayInBackground: false,
    interruptionMode: 'doNotMix',
    shouldRouteThroughEarpiece: false,
  });

async function record(onEnd: () => void): Promise<Recording> {
  await allowRecording(true);
  const end = beginTemporaryFiles();
  const machine = createMachine();
  const release = () => {
    machine.release();
    end();
    // While recording is allowed, iOS plays everything more quietly.
    return allowRecording(false).finally(onEnd);
  };

  try {
    await machine.prepareToRecordAsync();
    machine.record();
  } catch (error) {
    await release();
    throw error;
  }
  return {
    async finish() {
      try {
        // Android rejects nothing where nothing was recorded, as when a call took the microphone. It only leaves out the address.
        const ended = (await machine.stop()) as unknown as { url?: string } | undefined;
        const isLost = Platform.OS === 'android' && !ended?.url;
        if (isLost || !machine.uri) throw new Error('The recording left no file');
        return await files.keep({
          uri: machine.uri,
          name: `${randomUUID()}${EXTENSION}`,
          type: 'audio/aac',
          isTemporary: true,
        });
      } finally {
        await release();
      }
    },
    cancel: () => machine.stop().finally(release),
  };
}

export const recorder: Recorder = {
  async start() {
    if (!(await mayRecord())) return undefined;
    const letGo = soundSession.hold();
    try {
      await soundSession.givingBack();
      return await record(letGo);
    } catch (error) {
      letGo();
      throw error;
    }
  },
};
