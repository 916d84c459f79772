import { blobStore } from './blobStore';
import type { KeptFile } from './files.types';
import type { ShareBridge } from './shareBridge.types';

/** How public/share-worker.js leaves the items behind; the address names them. */
type Parked = { texts: string[]; files: KeptFile[]; unreadable: string[] };

const FOLDER = 'shared/';
const findPlace = () => `${FOLDER}${new URLSearchParams(window.location.search).get('items')}`;

const read = async (file: File): Promise<Parked> => JSON.parse(await file.text());

export const shareBridge: ShareBridge = {
  async receive() {
    const parked = await blobStore.load(findPlace());
    if (!parked) return undefined;
    const { texts, files, unreadable } = await read(parked);
    // From here on they can be shown.
    const found = await Promise.all(files.map(({ path }) => blobStore.load(path)));
    const missing = files.filter((_, index) => !found[index]).map(({ name }) => name);
    return {
      texts,
      files: files.filter((_, index) => found[index]),
      unreadable: [...unreadable, ...missing],
    };
  },

  release() {
    void blobStore.remove(findPlace());
  },

  async forget() {
    for (const place of await blobStore.list(FOLDER)) {
      const parked = await blobStore.load(place);
      const { files } = parked ? await read(parked) : { files: [] };
      await Promise.all([...files.map(({ path }) => path), place].map(blobStore.remove));
    }
  },

  close() {
    window.close();
    // A browser closes only windows that a script has opened. The others show the app.
    window.location.replace('/');
  },
};
