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

export const network: Network = {
  headers: {
    'User-Agent': `ZN Mobile; ${Platform.OS} ${osVersion}; v${nativeApplicationVersion} (${nativeBuildVersion})`,
  },
  openSocket: (address, headers) =>
    new (WebSocket as unknown as WebSocketWithHeaders)(address, [], { headers }),
  onReturn: () => ({ remove() {} }),
};
