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
import type { Recorder } from './recorder.types';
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

export const recorder: Recorder = {
  async start() {
    if (!(await mayRecord())) return undefined;
    await allowRecording(true);
    const end = beginTemporaryFiles();
    const machine = createMachine();
    const release = () => {
      machine.release();
      end();
      // While recording is allowed, iOS plays everything more quietly.
      return allowRecording(false);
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
          await machine.stop();
          if (!machine.uri) throw new Error('The recording left no file');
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
  },
};
