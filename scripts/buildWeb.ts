import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';

import { transformSync } from 'esbuild';

import { LANGUAGES } from '../app/i18n/languages';
import { chinese } from '../app/i18n/tables/chinese';
import { fingerprint } from './fingerprint';
import { packFiles } from './packFiles';

export const WEB_BUILD = path.resolve(__dirname, '../dist/web');
const STAMP = path.join(WEB_BUILD, '.sources');

const PAGE_SCRIPT = path.resolve(__dirname, 'pageScript.ts');

/** The few words of the page itself. */
async function findTexts() {
  const texts = LANGUAGES.map(async ({ value, file }) => {
    const table = { ...chinese, ...(await file()) };
    const { Crash_title, Restart_app, Network_failed, Try_again, Storage_elsewhere } = table;
    const { Browser_outdated, Browser_without_WebAssembly } = table;
    const troubles = [Crash_title, Restart_app, Network_failed, Try_again, Storage_elsewhere];
    return [value, [...troubles, Browser_outdated, Browser_without_WebAssembly]];
  });
  return JSON.stringify(Object.fromEntries(await Promise.all(texts)));
}

/**
 * Gives the page its own script, and lets no others run than that and the app's files. Left out of development, where
 * changed code comes as text.
 */
async function completePage() {
  const { code } = transformSync(readFileSync(PAGE_SCRIPT, 'utf8'), {
    loader: 'ts',
    format: 'iife',
    // It has to run where the app doesn't, to say so.
    target: 'es2017',
    minify: true,
    charset: 'utf8',
    define: { TEXTS: await findTexts() },
  });
  const hash = createHash('sha256').update(code).digest('base64');
  const policy = `script-src 'self' 'wasm-unsafe-eval' 'sha256-${hash}'; object-src 'none'; base-uri 'none'`;
  const file = path.join(WEB_BUILD, 'index.html');
  const page = readFileSync(file, 'utf8')
    .replace('<head>', `$&\n    <meta http-equiv="Content-Security-Policy" content="${policy}" />`)
    .replace('</head>', () => `<script>${code}</script></head>`);
  writeFileSync(file, page);
}

/** Builds the browser app, unless the build at hand was made from the same sources and settings. */
export async function buildWeb() {
  const sources = fingerprint(
    'public',
    'scripts/buildWeb.ts',
    'scripts/packFiles.ts',
    'scripts/pageScript.ts',
  );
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
  await completePage();
  await packFiles(WEB_BUILD);
  writeFileSync(STAMP, sources);
}

if (require.main === module) void buildWeb();
