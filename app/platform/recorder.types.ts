import type { KeptFile } from './files.types';

/** A recording that is running. */
export type Recording = {
  finish(): Promise<KeptFile>;
  /** Ends it and keeps nothing. */
  cancel(): Promise<void>;
};

export type Recorder = {
  /** Asks for the microphone when it has to. Answers nothing when it may not be used. */
  start(): Promise<Recording | undefined>;
};
