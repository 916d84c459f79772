import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';

export const WEB_BUILD = path.resolve(__dirname, '../dist/web');
const STAMP = path.join(WEB_BUILD, '.sources');
const SOURCES = ['app', 'public', 'app.json', 'babel.config.js', 'metro.config.js', 'package-lock.json'];

function* filesIn(entry: string): Generator<string> {
  if (!statSync(entry).isDirectory()) return yield entry;
  for (const name of readdirSync(entry).sort()) yield* filesIn(path.join(entry, name));
}

function fingerprint(): string {
  const hash = createHash('sha256');
  for (const source of SOURCES) {
    for (const file of filesIn(path.resolve(__dirname, '..', source))) {
      if (!/\.test\.tsx?$/.test(file)) hash.update(file).update(readFileSync(file));
    }
  }
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  return hash.update(JSON.stringify(settings.sort())).digest('hex');
}

/** Builds the browser app, unless the build at hand was made from the same sources and settings. */
export function buildWeb() {
  const sources = fingerprint();
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  console.log('Building the browser app …');
  const { status } = spawnSync('npx', ['expo', 'export', '--platform', 'web', '--output-dir', WEB_BUILD], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' },
  });
  if (status !== 0) {
    console.error('The browser app could not be built.');
    process.exit(1);
  }
  writeFileSync(STAMP, sources);
}

if (require.main === module) buildWeb();
