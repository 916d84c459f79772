/*
 * Plays the camera, the photo library, the photo converter and the document picker, with no user
 * to choose anything. `find` makes a source file, `copyInto` puts a copy where the app may have
 * it, and the app gets an address with a name and a type. Calls that would go badly on a device
 * are noted through `phone.refuse`, which doesn't stop them.
 */
import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

import { toContentUri, toPath, toUri, typeOf } from './fileAddress';
import type { Phone } from './phone';

type CameraOptions = { mediaTypes: string[]; allowsEditing?: boolean; videoQuality?: number };
type LibraryOptions = {
  mediaTypes: string[];
  base64?: boolean;
  allowsEditing?: boolean;
  preferredAssetRepresentationMode?: string;
};
type DocumentOptions = { copyToCacheDirectory: boolean };

/** In bytes, as phones make them. */
const SIZES: Record<string, number> = {
  '.heic': 1_800_000,
  '.jpg': 2_500_000,
  '.mp4': 15_000_000,
  '.pdf': 800_000,
  '.txt': 2000,
};
const MEDIUM_QUALITY = 1;

/** The system's windows in which the user takes photos and chooses files. What they hand over is a copy nobody removes. */
export function createPickers(phone: Phone) {
  const { platform, storage } = phone;
  const isAndroid = platform === 'android';

  /** A file that is not the app's. */
  function find(name: string) {
    const file = path.join(storage.folder, 'picked', name);
    fs.writeFileSync(file, 'content');
    // Stretches the seven bytes of `content` with zeros, so a `.jpg` measures 2,500,000 bytes. An
    // ending that `SIZES` lacks would leave the file empty.
    fs.truncateSync(file, SIZES[path.extname(name)]);
    return file;
  }
  // By default the copy gets a random name, so that two copies of one file don't collide, and
  // keeps the ending, by which its type is found. A given name replaces an earlier copy of that
  // name.
  function copyInto(folder: string, file: string, name = crypto.randomUUID() + path.extname(file)) {
    const copy = path.join(storage.folder, folder, name);
    fs.mkdirSync(path.dirname(copy), { recursive: true });
    fs.copyFileSync(file, copy);
    return copy;
  }

  // Shared by the conversions of one phone, to notice when two overlap.
  let isConverting = false;

  const answer = (assets: object[]) => ({ canceled: false, assets });
  const hand = (file: string, fileName: string | null) => ({
    uri: toUri(copyInto('cache/ImagePicker', file)),
    fileName,
    mimeType: typeOf(file),
    width: 40,
    height: 30,
  });

  return {
    ExponentImagePicker: {
      launchCameraAsync: async ({ mediaTypes, allowsEditing, videoQuality }: CameraOptions) => {
        const isVideo = mediaTypes.includes('videos');
        if (isVideo && !isAndroid && videoQuality !== MEDIUM_QUALITY)
          phone.refuse('ExponentImagePicker: by itself it records what many other devices can not play');
        const taken = find(isVideo ? 'taken.mp4' : 'taken.jpg');
        // Here the app ends while the camera is in front: the picture is already in the cache, but
        // the script never hears of it. The promise stays open because nobody is left to answer.
        if (phone.endsBehindCamera) {
          copyInto('cache/ImagePicker', taken);
          phone.close();
          return new Promise(() => {});
        }
        // Android forgets what it cut out, and names what was taken by itself.
        if (isAndroid && allowsEditing) copyInto('cache/ImagePicker', taken);
        return answer([hand(taken, isAndroid ? `${crypto.randomUUID()}${path.extname(taken)}` : null)]);
      },
      launchImageLibraryAsync: async (options: LibraryOptions) => {
        const { mediaTypes, base64, allowsEditing, preferredAssetRepresentationMode: form } = options;
        // Space, `%`, `#` and `?` mean something else in an address, so a name like this shows
        // where a path was used without being encoded.
        const names = ['[1] 100% #1 图片?|.jpg'];
        // iOS hands over what browsers can show.
        if (!allowsEditing) names.push(isAndroid ? 'IMG_2.heic' : 'IMG_2.jpg');
        if (mediaTypes.includes('videos')) {
          // It lies in iCloud, which nobody asks for an original.
          if (!isAndroid && form !== 'compatible') throw new Error('PHPhotosErrorDomain error 3164');
          names.push('IMG_3.mp4');
        }
        // With videos and without editing, Android hands over a `.jpg`, a `.heic` and an `.mp4`,
        // each as a copy of its own.
        return answer(names.map((name) => ({ ...hand(find(name), name), base64: base64 ? 'AAAA' : null })));
      },
    },
    PhotoConverter: {
      toJpeg: async (source: string, target: string) => {
        if (isConverting) phone.refuse('PhotoConverter: many photos at once take more memory than there is');
        isConverting = true;
        // Gives a second call the time to begin and find the flag set. Without this pause each
        // conversion would be over before the next one starts.
        await wait(1);
        isConverting = false;
        fs.copyFileSync(toPath(source), toPath(target));
        return { width: 40, height: 30 };
      },
    },
    ExpoDocumentPicker: {
      getDocumentAsync: async ({ copyToCacheDirectory }: DocumentOptions) => {
        if (isAndroid && copyToCacheDirectory)
          phone.refuse('ExpoDocumentPicker: nothing moves on the screen while it copies');
        const choose = (name: string) => {
          // iOS has copied it before.
          const chosen = isAndroid ? find(name) : copyInto('tmp/Inbox', find(name), name);
          const file = copyToCacheDirectory ? copyInto('cache/DocumentPicker', chosen) : chosen;
          // What Android hands over without a copy still belongs to another app, hence the
          // `content:` address. A copy lies in the app's own cache and gets a `file:` address, as
          // do both cases on iOS.
          const uri = file === chosen && isAndroid ? toContentUri(file) : toUri(file);
          return {
            uri,
            name,
            mimeType: typeOf(name),
            size: fs.statSync(file).size,
            lastModified: Date.now(),
          };
        };
        return answer(['[年度] 报告|100%.pdf', 'notes.txt'].map(choose));
      },
    },
  };
}
