import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

import { inOrder } from '../../app/platform/inOrder';
import type { Connection, Engine } from './database';

/** What outlives a restart: files, the two stores of small values, and databases. */
export type Storage = {
  folder: string;
  values: Map<string, string>;
  /** What an iPhone's share window stores beside the app, which can't read it. */
  windowValues: Map<string, string>;
  secrets: Map<string, string>;
  connections: Connection[];
  /** Nothing more can be stored. */
  isFull?: boolean;
  engine?: Promise<Engine>;
  /** For the engine, which does one thing at a time. */
  runInOrder: ReturnType<typeof inOrder>;
  copied?: string;
  /** By which the phone's maker knows where notifications go. */
  pushToken?: string;
  /** On the app's icon. */
  badge?: number;
  isRTL?: boolean;
};

const folders: string[] = [];
process.once('exit', () => folders.forEach((folder) => rmSync(folder, { recursive: true, force: true })));

export function createStorage(): Storage {
  const folder = mkdtempSync(path.join(tmpdir(), 'phone-'));
  for (const name of ['files', 'group', 'cache', 'tmp', 'picked']) mkdirSync(path.join(folder, name));
  folders.push(folder);
  return {
    folder,
    values: new Map(),
    windowValues: new Map(),
    secrets: new Map(),
    connections: [],
    runInOrder: inOrder(),
  };
}
