import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { runInThisContext } from 'node:vm';

import { WebSocket } from 'ws';

/**
 * For tests that talk to a real server, in Node's environment: puts a working `fetch` and WebSocket in the place
 * of the phone's, which need native code. Answers every socket opened since, and a way to wait for the requests.
 */
export function installTestNetwork() {
  const sockets: WebSocket[] = [];
  const requests = new Set<Promise<unknown>>();
  // Jest's own context holds only the phone's. What Node's throws is no Error there.
  const nodeFetch: typeof fetch = runInThisContext('fetch');
  globalThis.fetch = (...args) => {
    const request = nodeFetch(...args).catch((error) => {
      throw Object.assign(new TypeError(error.message), { name: error.name });
    });
    requests.add(request);
    const forget = () => void requests.delete(request);
    request.then(forget, forget);
    return request;
  };
  globalThis.WebSocket = class extends WebSocket {
    constructor(address: string, protocols: string[], options: object) {
      super(address, protocols, options);
      sockets.push(this);
    }
  } as unknown as typeof globalThis.WebSocket;

  /** Once every request has ended, and whoever waited for one has heard of it. */
  async function requestsEnded() {
    while (requests.size) {
      await Promise.allSettled(requests);
      await new Promise((resolve) => setImmediate(resolve));
    }
  }
  return { sockets, requestsEnded };
}

/** An address that leads on to a server, which may become another one, as example.com does to www.example.com. */
export async function openGateway(goal: string) {
  const server = createServer((request, response) =>
    response.writeHead(301, { Location: `${gateway.goal}${request.url}` }).end(),
  ).listen(0);
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  const gateway = { url: `http://localhost:${port}`, goal, close: () => server.close() };
  return gateway;
}
