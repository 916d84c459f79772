import type { ShareSheet } from './shareSheet.types';

export const shareSheet: ShareSheet = {
  async share(text) {
    // Absent in many browsers, and in all of them without https.
    if (!('share' in navigator)) return false;
    try {
      await navigator.share({ text });
      return true;
    } catch (error) {
      return error instanceof Error && error.name === 'AbortError';
    }
  },
};
