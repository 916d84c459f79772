import { createReadStream, existsSync } from 'node:fs';
import { realpath, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join, sep } from 'node:path';
import { pipeline } from 'node:stream/promises';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml; charset=utf-8',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** Tells the app's page that this server understands its stand-ins for what a browser lacks. */
export const PLAYS_ALONG = { 'Server-Timing': 'plays-along' };

/** Names that carry a hash of the content never change their content. */
const HASHED = /[-.][0-9a-f]{16,}\./;

export const hasApp = (folder: string) => existsSync(join(folder, 'index.html'));

type File = { path: string; size: number };

/** The build's compressed copies, the smallest first. */
const PACKED = [
  { encoding: 'br', ending: '.br' },
  { encoding: 'gzip', ending: '.gz' },
];

/** The encodings that a browser names, save for those it refuses by a weight of nought. */
const acceptedBy = ({ headers }: IncomingMessage) =>
  String(headers['accept-encoding'] ?? '')
    .toLowerCase()
    .split(',')
    .map((part) => part.replace(/\s/g, ''))
    .filter((part) => !/;q=0(\.0*)?$/.test(part))
    .map((part) => part.split(';')[0]);

/** Serves the built app. Addresses of its screens are no files: they all open the one page. */
export async function serveFile(
  folder: string,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
) {
  const isScreen = extname(path) === '';
  const file =
    (await findFile(folder, path)) ?? (isScreen ? await findFile(folder, '/index.html') : undefined);
  if (!file || (request.method !== 'GET' && request.method !== 'HEAD')) {
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('Not found\n');
    return;
  }
  const packed = await findPacked(folder, file.path, request);
  const sent = packed ?? file;
  response.writeHead(200, {
    'Content-Type': TYPES[extname(file.path)] ?? 'application/octet-stream',
    'Content-Length': sent.size,
    ...(packed && { 'Content-Encoding': packed.encoding }),
    Vary: 'Accept-Encoding',
    // Else another site could lay the app under a page of its own and lead the user's presses to it.
    ...(extname(file.path) === '.html' && {
      'Content-Security-Policy': "frame-ancestors 'self'",
      ...PLAYS_ALONG,
    }),
    'Cache-Control': HASHED.test(file.path) ? 'public, max-age=31536000, immutable' : 'no-cache',
  });
  if (request.method === 'HEAD') response.end();
  else await pipeline(createReadStream(sent.path), response);
}

async function findPacked(folder: string, path: string, request: IncomingMessage) {
  const accepted = acceptedBy(request);
  for (const { encoding, ending } of PACKED) {
    const file = accepted.includes(encoding) && (await findInside(folder, path + ending));
    if (file) return { ...file, encoding };
  }
  return undefined;
}

/** The real place is compared, so that neither dots nor links lead out of the folder. */
async function findFile(folder: string, path: string): Promise<File | undefined> {
  try {
    return await findInside(folder, join(folder, decodeURIComponent(path)));
  } catch {
    return undefined;
  }
}

async function findInside(folder: string, path: string): Promise<File | undefined> {
  try {
    const root = await realpath(folder);
    const found = await realpath(path);
    const details = await stat(found);
    return found.startsWith(root + sep) && details.isFile() ? { path: found, size: details.size } : undefined;
  } catch {
    return undefined;
  }
}
