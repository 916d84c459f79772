import { Directory, File, Paths } from 'expo-file-system';

import { files } from './files';
import type { KeptFile } from './files.types';
import { keyValueStore } from './keyValueStore';
import { CAMERA_FOLDER } from './temporaryFiles';

/** While the camera is open: what the photo is for. */
const KEY = 'openCamera';

/** Android may end the app behind its camera, which then puts the photo where nobody waits for it. */
export async function noteCamera<Taken>(place: string, open: () => Promise<Taken>): Promise<Taken> {
  // Without room for the note the photo is taken all the same.
  await keyValueStore.setItem(KEY, place).catch(() => {});
  return open().finally(() => keyValueStore.removeItem(KEY).catch(() => {}));
}

type Left = { place?: string; file?: KeptFile };
let left: Promise<Left> | undefined;

async function findLeft(): Promise<Left> {
  const place = await keyValueStore.getItem(KEY);
  if (!place) return {};
  await keyValueStore.removeItem(KEY);
  const folder = new Directory(Paths.cache, CAMERA_FOLDER);
  // Until something is taken, it is empty.
  const photo = folder.exists && folder.list().find((file) => file instanceof File && file.size);
  return photo ? { place, file: await files.keep({ uri: photo.uri, isTemporary: true }) } : {};
}

/** What was taken for this place as the app was ended, once. */
export async function findTaken(place: string): Promise<KeptFile | undefined> {
  left ??= findLeft();
  const found = await left;
  if (found.place !== place) return undefined;
  delete found.place;
  return found.file;
}
