import type { KeyCommands } from './keyCommands.types';

/** React Native tells an app nothing of a hardware keyboard outside text fields. */
export const keyCommands: KeyCommands = { listen: () => () => {} };
