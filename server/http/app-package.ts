import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

import { version } from '../../package.json';
import { allowCrossOrigin } from './request';

/** What the operator offers to those who have an older app. */
export interface OfferedApp {
  version: string;
  isForced: boolean;
  notes: string;
  /** How many downloads break off half way. */
  cuts: number;
}

export const SAME_APP: Readonly<OfferedApp> = { version, isForced: false, notes: '已是最新版本。', cuts: 0 };

const PATH = '/halvora.apk';
const PARTS = 20;
const PART = Buffer.alloc(512 * 1024);
/** Slow enough for the progress to be seen. */
const PAUSE = 80;

export const packageAddress = (origin: string) => origin + PATH;

export const isAppPackage = ({ pathname }: URL) => pathname === PATH;

/** Takes as long as a package would, but holds nothing that a phone could install. */
export async function sendAppPackage(offered: OfferedApp, response: ServerResponse) {
  const isCut = offered.cuts > 0;
  if (isCut) offered.cuts -= 1;
  allowCrossOrigin(response);
  response.writeHead(200, {
    'Content-Type': 'application/vnd.android.package-archive',
    'Content-Length': PARTS * PART.length,
    'Cache-Control': 'no-store',
  });
  for (let sent = 0; sent < PARTS && !response.destroyed; sent += 1) {
    if (isCut && sent === PARTS / 2) return response.destroy();
    response.write(PART);
    await wait(PAUSE, undefined, { ref: false });
  }
  response.end();
}
