import type { Album } from './album.types';

/** A browser has downloads instead. */
export const album: Album = {
  async save(uri, name) {
    // The page itself would go to any other address, and show the file in its own place.
    if (!/^(blob|data):/.test(uri)) throw new Error('Only the browser can read this file');
    const link = document.createElement('a');
    link.href = uri;
    link.download = name;
    link.click();
  },
};
