import { runInThisContext } from 'node:vm';

import { WebSocket } from 'ws';

/**
 * For tests that talk to a real server, in Node's environment: puts a working `fetch` and WebSocket in the place
 * of the phone's, which need native code. Answers every socket opened since.
 */
export function installTestNetwork(): WebSocket[] {
  const sockets: WebSocket[] = [];
  // Jest's own context holds only the phone's. What Node's throws is no Error there.
  const nodeFetch: typeof fetch = runInThisContext('fetch');
  globalThis.fetch = (...args) =>
    nodeFetch(...args).catch((error) => {
      throw Object.assign(new TypeError(error.message), { name: error.name });
    });
  globalThis.WebSocket = class extends WebSocket {
    constructor(address: string, protocols: string[], options: object) {
      super(address, protocols, options);
      sockets.push(this);
    }
  } as unknown as typeof globalThis.WebSocket;
  return sockets;
}
