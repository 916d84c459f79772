import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';

import { fingerprint } from './fingerprint';
import { packFiles } from './packFiles';

export const WEB_BUILD = path.resolve(__dirname, '../dist/web');
const STAMP = path.join(WEB_BUILD, '.sources');

/** Scripts come from the app's own files alone. Left out of development, where changed code comes as text. */
const POLICY = "script-src 'self' 'wasm-unsafe-eval'; object-src 'none'; base-uri 'none'";

function addPolicy() {
  const file = path.join(WEB_BUILD, 'index.html');
  const page = readFileSync(file, 'utf8');
  const tag = `<meta http-equiv="Content-Security-Policy" content="${POLICY}" />`;
  writeFileSync(file, page.replace('<head>', `<head>\n    ${tag}`));
}

/** Builds the browser app, unless the build at hand was made from the same sources and settings. */
export async function buildWeb() {
  const sources = fingerprint('public', 'scripts/buildWeb.ts', 'scripts/packFiles.ts');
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
  addPolicy();
  await packFiles(WEB_BUILD);
  writeFileSync(STAMP, sources);
}

if (require.main === module) void buildWeb();
