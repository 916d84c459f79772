import { requireOptionalNativeModule } from 'expo';

import type { Repeat } from './repeat.types';

/** Our own, in `modules/background-timer`: Android stops the script's timers in the background. It has one timer. */
type NativeTimer = {
  addListener(event: 'tick', listener: () => void): { remove(): void };
  start(milliseconds: number): void;
  stop(): void;
};

const native = requireOptionalNativeModule<NativeTimer>('BackgroundTimer');

export const repeat: Repeat = (run, milliseconds) => {
  if (!native) {
    const timer = setInterval(run, milliseconds);
    return () => clearInterval(timer);
  }
  const subscription = native.addListener('tick', run);
  native.start(milliseconds);
  return () => {
    subscription.remove();
    native.stop();
  };
};
