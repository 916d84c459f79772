import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { File } from 'expo-file-system';
import { Album, Asset, requestPermissionsAsync } from 'expo-media-library';
import { Platform } from 'react-native';

import { Failure } from './failure';
import { fileAt, makeFolder, MEDIA } from './fileLocation';
import type { MediaCache } from './mediaCache.types';

/** Where the user finds on the phone what was saved. */
const ALBUM = 'Zentrel';

const EXTENSION = /\.[a-z0-9]{1,5}$/i;

/** Players go by the extension; nothing else of the address gets into the path. */
async function pathOf(address: string): Promise<string> {
  const digest = await digestStringAsync(CryptoDigestAlgorithm.SHA256, address);
  const extension = EXTENSION.exec(address.replace(/[?#].*$/, ''))?.[0] ?? '';
  return `${MEDIA}/${digest}${extension}`;
}

const running = new Map<string, Promise<string>>();

async function load(address: string, from: string, headers: Record<string, string>): Promise<string> {
  const path = await pathOf(address);
  const target = fileAt(path);
  if (target.exists) return path;
  makeFolder(MEDIA);
  // A download that breaks off leaves a part behind, which must not pass for the file.
  const part = fileAt(`${path}.part`);
  await File.downloadFileAsync(from, part, { headers, idempotent: true });
  await part.move(target);
  return path;
}

export const mediaCache: MediaCache = {
  download(address, headers, { from = address } = {}) {
    const known = running.get(address);
    if (known) return known;
    const download = load(address, from, headers).finally(() => running.delete(address));
    running.set(address, download);
    return download;
  },

  async find(address) {
    const path = await pathOf(address);
    return fileAt(path).exists ? path : undefined;
  },

  async clear() {
    makeFolder(MEDIA).delete();
  },

  async saveToAlbum(path) {
    const { uri } = fileAt(path);
    const isAndroid = Platform.OS === 'android';
    const { granted, accessPrivileges } = await requestPermissionsAsync(isAndroid);
    const mayAdd = granted || (!isAndroid && (await requestPermissionsAsync(true)).granted);
    if (!mayAdd) throw new Failure('Album_refused');
    // On iOS, who may not see all pictures may not see albums: the new one then lies among the others.
    const hasAlbums = isAndroid || accessPrivileges === 'all';
    const album = hasAlbums ? await Album.get(ALBUM) : null;
    if (hasAlbums && !album) await Album.create(ALBUM, [uri]);
    else await Asset.create(uri, album ?? undefined);
  },
};
