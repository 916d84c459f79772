import { Album as SystemAlbum, Asset, requestPermissionsAsync } from 'expo-media-library';
import { Platform } from 'react-native';

import type { Album } from './album.types';
import { Failure } from './failure';

/** Where the user finds on the phone what was saved. */
const NAME = 'Zentrel';

export const album: Album = {
  async save(uri) {
    const isAndroid = Platform.OS === 'android';
    const { granted, accessPrivileges } = await requestPermissionsAsync(isAndroid);
    const mayAdd = granted || (!isAndroid && (await requestPermissionsAsync(true)).granted);
    if (!mayAdd) throw new Failure('Album_refused');
    // On iOS, who may not see all pictures may not see albums: the new one then lies among the others.
    const hasAlbums = isAndroid || accessPrivileges === 'all';
    const found = hasAlbums ? await SystemAlbum.get(NAME) : null;
    if (hasAlbums && !found) await SystemAlbum.create(NAME, [uri]);
    else await Asset.create(uri, found ?? undefined);
  },
};
