import { request as send, type IncomingMessage, type ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';

import { PLAYS_ALONG } from './app-files';

/**
 * Stands behind the page. A restart brings another bundler, which sends no changes to pages of the former one: they load anew
 * as soon as it is there.
 */
const FOLLOW_RESTARTS = `<script>{
  let wasOpen = false;
  const follow = () => {
    const socket = new WebSocket(location.origin.replace('http', 'ws') + '/hot');
    socket.onopen = () => (wasOpen ? location.reload() : (wasOpen = true));
    socket.onclose = () => setTimeout(follow, 1000);
  };
  follow();
}</script>`;

/** Hands a request on to the bundler, which serves the app during development. */
export function proxyRequest(bundler: URL, request: IncomingMessage, response: ServerResponse) {
  // Nothing is gained by packing on the way to the same machine, and a page can be added to.
  request.headers['accept-encoding'] = 'identity';
  const onward = send(options(bundler, request), (answer) => {
    const headers = { ...answer.headers, ...PLAYS_ALONG };
    const isPage = headers['content-type']?.startsWith('text/html');
    if (isPage) delete headers['content-length'];
    response.writeHead(answer.statusCode ?? 502, headers);
    answer.pipe(response, { end: !isPage });
    if (isPage) answer.on('end', () => response.end(FOLLOW_RESTARTS));
  });
  onward.on('error', () => {
    if (response.headersSent) return response.destroy();
    response.writeHead(502, { 'Content-Type': 'text/plain; charset=utf-8' });
    response.end(`No bundler answers at ${bundler.origin}. Is it running?\n`);
  });
  response.on('close', () => onward.destroy());
  request.pipe(onward);
}

/** The same for sockets, over which the bundler sends changed code. */
export function proxyUpgrade(bundler: URL, request: IncomingMessage, socket: Duplex, head: Buffer) {
  const onward = send(options(bundler, request));
  onward.on('upgrade', (answer, peer, firstBytes) => {
    const headers = [];
    for (let index = 0; index < answer.rawHeaders.length; index += 2) {
      headers.push(`${answer.rawHeaders[index]}: ${answer.rawHeaders[index + 1]}`);
    }
    socket.write(`HTTP/1.1 101 Switching Protocols\r\n${headers.join('\r\n')}\r\n\r\n`);
    socket.write(firstBytes);
    peer.write(head);
    peer.on('error', () => socket.destroy());
    socket.on('error', () => peer.destroy());
    peer.pipe(socket).pipe(peer);
  });
  onward.on('response', () => socket.destroy());
  onward.on('error', () => socket.destroy());
  onward.end();
}

function options(bundler: URL, { method, url, headers }: IncomingMessage) {
  return { host: bundler.hostname, port: bundler.port || 80, method, path: url, headers };
}
