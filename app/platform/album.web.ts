import type { Album } from './album.types';

/** A browser has downloads instead. */
export const album: Album = {
  async save(uri, name) {
    const link = document.createElement('a');
    link.href = uri;
    link.download = name;
    link.click();
  },
};
