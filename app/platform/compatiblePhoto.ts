import { requireOptionalNativeModule } from 'expo';

import { fileAt } from './fileLocation';
import type { KeptFile } from './files.types';
import { inOrder } from './inOrder';

type PhotoConverter = {
  toJpeg(source: string, target: string): Promise<{ width: number; height: number } | null>;
};

/** Our own, in `modules/photo-converter`, for Android. iOS converts by itself. */
const converter = requireOptionalNativeModule<PhotoConverter>('PhotoConverter');

/** Unpacked, each photo takes up 50 MB and more, and the user may choose many. */
const convertInTurn = inOrder();

const ENDING = /\.(heic|heif)$/i;

/** Turns a kept photo into one that browsers can show: most can't show HEIC, in which some Android phones take theirs. */
export async function makeCompatible(photo: KeptFile): Promise<KeptFile> {
  if (!converter || !/^image\/hei[cf]$/.test(photo.type)) return photo;
  const name = `${photo.name.replace(ENDING, '')}.jpg`;
  const path = photo.path.slice(0, -photo.name.length) + name;
  const [original, converted] = [fileAt(photo.path), fileAt(path)];
  // What can't be converted can still be sent.
  const size = await convertInTurn(() => converter.toJpeg(original.uri, converted.uri)).catch(() => null);
  if (!size) return photo;
  original.delete();
  return { path, name, type: 'image/jpeg', size: converted.size, ...size };
}
