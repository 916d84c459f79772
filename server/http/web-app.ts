import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';

/**
 * Stands for the operator's web application. Its host name is the one at which a browser build looks for it; the app's
 * own storage is out of its reach there.
 */
const HOST = 'discover.localhost';

const PAGE = join(__dirname, '../web-app/index.html');

export const isWebApp = ({ hostname, pathname }: URL) =>
  hostname === HOST && (pathname === '/' || pathname === '/index.html');

export async function serveWebApp(response: ServerResponse) {
  const page = await readFile(PAGE);
  response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-cache' });
  response.end(page);
}
