/*
 * Opens sockets without the headers it is handed, and passes on the browser's `online` event.
 */
import type { Network } from './network.types';

export const network: Network = {
  // The browser names itself.
  headers: {},
  openSocket: (address) => new WebSocket(address),
  onReturn(listener) {
    window.addEventListener('online', listener);
    return { remove: () => window.removeEventListener('online', listener) };
  },
  noteLoss: () => () => {},
};
