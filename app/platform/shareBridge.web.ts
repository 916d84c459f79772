import { blobStore } from './blobStore';
import type { KeptFile } from './files.types';
import { heldFiles } from './heldFiles';
import type { ShareBridge } from './shareBridge.types';

/** How public/share-worker.js leaves the items behind; the address names them. */
type Parked = { texts: string[]; files: KeptFile[]; unreadable: string[] };

const FOLDER = 'shared/';
const DAY = 24 * 3_600_000;
/** Its name begins with the time. */
const isOld = (place: string) => Date.now() - parseInt(place.slice(FOLDER.length)) > DAY;

const findPlace = () => `${FOLDER}${new URLSearchParams(window.location.search).get('items')}`;

const read = async (file: File): Promise<Parked> => JSON.parse(await file.text());

async function findFilesOf(place: string): Promise<string[]> {
  const parked = await blobStore.load(place);
  return parked ? (await read(parked)).files.map(({ path }) => path) : [];
}

export const shareBridge: ShareBridge = {
  async receive() {
    const parked = await blobStore.load(findPlace());
    if (!parked) return undefined;
    const { texts, files, unreadable } = await read(parked);
    await Promise.all(files.map(({ path }) => heldFiles.hold(path)));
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
    for (const place of await blobStore.list(FOLDER))
      await Promise.all([...(await findFilesOf(place)), place].map(blobStore.remove));
  },

  // Their files are left ones then, unless the window is still open.
  async forgetOld() {
    await Promise.all((await blobStore.list(FOLDER)).filter(isOld).map(blobStore.remove));
  },

  findFiles: async () => (await Promise.all((await blobStore.list(FOLDER)).map(findFilesOf))).flat(),

  close() {
    window.close();
    // A browser closes only windows that a script has opened. The others show the app.
    window.location.replace('/');
  },

  end() {},
};
