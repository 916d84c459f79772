import { requireOptionalNativeModule } from 'expo';

import type { KeyCommand, KeyCommands, KeyPress } from './keyCommands.types';

type NativePress = KeyPress & { time: number };

/** Our own, in `modules/key-commands`. It takes the keys that it is told, for it can't wait for the app's answer. */
type NativeKeyCommands = {
  addListener(event: 'press', listener: (press: NativePress) => void): { remove(): void };
  /** Takes the place of what was listened to before. */
  listen(commands: KeyCommand[]): Promise<void>;
  /** Lets the system have a press after all. Only Android can. */
  giveBack?(time: number): Promise<void>;
};

const native = requireOptionalNativeModule<NativeKeyCommands>('KeyCommands');

/** The latest: screens that are drawn anew come before the old ones go. */
let latest: { remove(): void } | undefined;

export const keyCommands: KeyCommands = {
  listen(commands, onPress) {
    if (!native) return () => {};
    latest?.remove();
    const subscription = native.addListener('press', ({ time, ...press }) => {
      if (!onPress(press)) void native.giveBack?.(time);
    });
    latest = subscription;
    void native.listen(commands);
    return () => {
      subscription.remove();
      if (latest === subscription) void native.listen([]);
    };
  },
};
