import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';

import type { Engine } from './database';

/** What outlives a restart: files, the two stores of small values, and databases. */
export type Storage = {
  folder: string;
  values: Map<string, string>;
  secrets: Map<string, string>;
  databases: Map<string, number>;
  engine?: Promise<Engine>;
  copied?: string;
  isRTL?: boolean;
};

export function createStorage(): Storage {
  const folder = mkdtempSync(path.join(tmpdir(), 'phone-'));
  for (const name of ['files', 'cache', 'picked']) mkdirSync(path.join(folder, name));
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }));
  return { folder, values: new Map(), secrets: new Map(), databases: new Map() };
}
