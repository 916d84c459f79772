import { Album as SystemAlbum, Asset, requestPermissionsAsync } from 'expo-media-library';
import { Platform } from 'react-native';

import type { Album } from './album.types';
import { Failure } from './failure';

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
  // Who may not see all pictures may not see albums: the new one then lies among the others.
  return { mayAdd, hasAlbums: accessPrivileges === 'all' };
}

export const album: Album = {
  async save(uri) {
    const { mayAdd, hasAlbums } = await askLeave();
    if (!mayAdd) throw new Failure('Album_refused');
    const found = hasAlbums ? await SystemAlbum.get(NAME) : null;
    if (hasAlbums && !found) await SystemAlbum.create(NAME, [uri]);
    else await Asset.create(uri, found ?? undefined);
  },
};
