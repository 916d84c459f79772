/*
 * Gives connections what the device adds to them: a header that names app and system, sockets that
 * send headers, and the closing of older connections. `noteLoss` itself only keeps the time; its
 * answer does the closing, and does nothing where the native module is absent.
 */
import { requireOptionalNativeModule } from 'expo';
import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { osVersion } from 'expo-device';
import { Platform } from 'react-native';

import type { Network } from './network.types';

// The declared constructor is a browser's, which takes no headers.
type WebSocketWithHeaders = new (
  address: string,
  protocols: string[],
  options: { headers: Record<string, string> },
) => WebSocket;

/** Our own, in `modules/lost-connections`. Only Android's calls need it. */
const native = requireOptionalNativeModule<{ closeOlder(milliseconds: number): void }>('LostConnections');

export const network: Network = {
  headers: {
    'User-Agent': `ZN Mobile; ${Platform.OS} ${osVersion}; v${nativeApplicationVersion} (${nativeBuildVersion})`,
  },
  openSocket: (address, headers) =>
    new (WebSocket as unknown as WebSocketWithHeaders)(address, [], { headers }),
  onReturn: () => ({ remove() {} }),
  noteLoss() {
    const time = performance.now();
    // Hands over an age, not a time: a loss noted at 1000 and answered at 4000 gives 3000.
    return () => native?.closeOlder(performance.now() - time);
  },
};
