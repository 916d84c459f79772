import type { Clipboard } from './clipboard.types';

export const clipboard: Clipboard = {
  // Expo's own answers that it has copied also where the browser refused.
  write: (text) =>
    navigator.clipboard.writeText(text).then(
      () => true,
      () => false,
    ),
  wantsPress: true,
};
