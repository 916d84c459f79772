import { requireOptionalNativeModule } from 'expo';
import { BackHandler, PermissionsAndroid, Platform } from 'react-native';

import { makeCompatible } from './compatiblePhoto';
import { device } from './device';
import { endSharing, files } from './files';
import type { KeptFile } from './files.types';
import type { GivenItems, ShareBridge } from './shareBridge.types';
import { restDatabases } from './sqlite/driver';

/** Ends an extension of iOS. On Android the window is a screen of the system's, which "back" leaves. */
const shareWindow = requireOptionalNativeModule<{ close(): void }>('ShareWindow');

/** Since Android 13 no app is let at others' files, and none needs it: they come with the right to read them. */
const LAST_WITH_PERMISSION = 32;

/** Only what old apps hand over, the bare path of a file, takes a permission. */
async function mayRead(items: NonNullable<GivenItems['items']>): Promise<boolean> {
  if (Platform.OS !== 'android' || Platform.Version > LAST_WITH_PERMISSION) return true;
  if (!items.some(({ type, value }) => type === 'media' && value.startsWith('file:'))) return true;
  const answer = await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.READ_EXTERNAL_STORAGE);
  return answer === PermissionsAndroid.RESULTS.GRANTED;
}

/** Copies that nothing but the open window knows of. */
let received: KeptFile[] = [];

/** Several share windows have one script, and the next may open before the last is gone. */
let windows = 0;
/** Between two windows, the databases rest. */
let rest: Promise<() => void> | undefined;

export const shareBridge: ShareBridge = {
  async receive({ items = [] }) {
    windows++;
    void rest?.then((goOn) => goOn());
    rest = undefined;
    if (!(await mayRead(items))) return { texts: [], files: [], unreadable: [], isRefused: true };
    const media = items.filter(({ type }) => type === 'media');
    const kept = await Promise.allSettled(
      media.map(async ({ value: uri, name }) =>
        // On iOS the window has made a copy already.
        makeCompatible(await files.keep({ uri, name, isShared: true, isTemporary: device.isIOS })),
      ),
    );
    received = kept.flatMap((each) => (each.status === 'fulfilled' ? each.value : []));
    return {
      texts: items.filter(({ type }) => type === 'text').map(({ value }) => value),
      files: received,
      unreadable: media.flatMap(({ value, name }, index) =>
        kept[index]!.status === 'rejected' ? (name ?? value) : [],
      ),
    };
  },

  release() {
    received = [];
  },

  async forget() {
    // The system may have ended a window that nobody else knows of.
    endSharing();
    await Promise.all(received.map(({ path }) => files.remove(path)));
  },

  // They are known by their place, which tells their age too.
  forgetOld: async () => {},
  findFiles: async () => [],

  async close() {
    if (!shareWindow) return BackHandler.exitApp();
    await restDatabases();
    shareWindow.close();
  },

  end() {
    if (--windows === 0) rest = restDatabases();
  },
};
