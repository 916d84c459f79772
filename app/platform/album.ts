import { randomUUID } from 'expo-crypto';
import { File } from 'expo-file-system';
import { Album as SystemAlbum, Asset, requestPermissionsAsync } from 'expo-media-library';
import { Platform } from 'react-native';

import type { Album } from './album.types';
import { Failure } from './failure';
import { fileAt, makeFolder, MEDIA } from './fileLocation';

/** Where the user finds on the phone what was saved. */
const NAME = 'Zentrel';

/** Since Android 11 an app adds pictures without leave. The package would ask for it until Android 12. */
const FIRST_WITHOUT_LEAVE = 30;

/** Whether the app may add a picture, and whether it may see the albums, too. */
async function askLeave(): Promise<{ mayAdd: boolean; hasAlbums: boolean }> {
  if (Platform.OS === 'android') {
    const mayAdd = Platform.Version >= FIRST_WITHOUT_LEAVE || (await requestPermissionsAsync(true)).granted;
    return { mayAdd, hasAlbums: true };
  }
  const { granted, accessPrivileges } = await requestPermissionsAsync();
  const mayAdd = granted || (await requestPermissionsAsync(true)).granted;
  // Whoever may not see all pictures may not see albums: the new one then lies among the others.
  return { mayAdd, hasAlbums: accessPrivileges === 'all' };
}

/** Names are limited on the disk, and Android finds no ending behind signs that have a meaning in addresses. */
const diskName = (name: string) => name.slice(-80).replace(/[^\p{L}\p{N}.-]/gu, '_');

export const album: Album = {
  async save(uri, name) {
    const { mayAdd, hasAlbums } = await askLeave();
    if (!mayAdd) throw new Failure('Album_refused');
    const found = hasAlbums ? await SystemAlbum.get(NAME) : null;
    // Both systems go by the file's own name, and take none without the ending of a picture or video.
    const path = `${MEDIA}/${randomUUID()}`;
    const folder = makeFolder(path);
    try {
      const file = fileAt(`${path}/${diskName(name)}`);
      await new File(uri).copy(file);
      if (hasAlbums && !found) await SystemAlbum.create(NAME, [file.uri]);
      else await Asset.create(file.uri, found ?? undefined);
    } finally {
      folder.delete();
    }
  },
};
