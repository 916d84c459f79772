/*
 * Exports the app's Android and iOS scripts as readable text and stores beside them what the
 * native packages offer. A stamp of the sources lets a later call skip the work. The other
 * functions read from the same folder, so buildPhones has to have run before them.
 */
import { execFile, spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';

import { fingerprint } from '../scripts/fingerprint';
import { readExpoSignatures } from './signatures/expo';
import { readSignatures } from './signatures/reactNative';

export const PLATFORMS = ['android', 'ios'] as const;
export type Platform = (typeof PLATFORMS)[number];

const ROOT = path.resolve(__dirname, '..');
const BUILD = path.join(ROOT, 'dist/phones');
const STAMP = path.join(BUILD, '.sources');
/**
 * A system without an entry gives undefined, at which path.join throws in compile.
 */
const COMPILERS: Partial<Record<NodeJS.Platform, string>> = {
  linux: 'linux64-bin/hermesc',
  darwin: 'osx-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/** The app's script as the phone's engine gets it for compiling, so with readable names. */
export function scriptOf(platform: Platform): string {
  const folder = path.join(BUILD, '_expo/static/js', platform);
  // The source maps lie here too, but end in .js.map and so don't match. Without a script the name
  // is undefined and path.join throws.
  return path.join(
    folder,
    readdirSync(folder).find((name) => name.endsWith('.js'))!,
  );
}

const signaturesOf = (name: string) => path.join(BUILD, `signatures-${name}.json`);

/** What the native halves of the installed packages offer. */
export const loadSignatures = (name: Platform | 'expo') =>
  JSON.parse(readFileSync(signaturesOf(name), 'utf8'));

/** Builds both scripts, unless those at hand were made from the same sources and settings. */
export function buildPhones() {
  const sources = fingerprint('modules', 'phones/build.ts', 'phones/signatures');
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === sources) return;
  console.log('Building the Android and iOS apps …');
  const platforms = PLATFORMS.flatMap((platform) => ['--platform', platform]);
  const asText = ['--no-bytecode', '--no-minify', '--source-maps'];
  const { status } = spawnSync('npx', ['expo', 'export', ...platforms, ...asText, '--output-dir', BUILD], {
    cwd: ROOT,
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' },
  });
  // The status is null when npx could not be started or was killed by a signal, and that counts as
  // a failure too.
  if (status !== 0) {
    console.error('The Android and iOS apps could not be built.');
    process.exit(1);
  }
  for (const platform of PLATFORMS) {
    writeFileSync(signaturesOf(platform), JSON.stringify(readSignatures(ROOT, platform)));
  }
  writeFileSync(signaturesOf('expo'), JSON.stringify(readExpoSignatures(ROOT)));
  // Written last, so that a build that breaks off midway is not taken for a finished one of these
  // sources.
  writeFileSync(STAMP, sources);
}

/** Fails where the phone's engine refuses the script. */
export async function compile(platform: Platform) {
  const compiler = path.join(ROOT, 'node_modules/hermes-compiler/hermesc', COMPILERS[process.platform]!);
  const args = ['-emit-binary', '-O', '-w', '-out', path.join(BUILD, `${platform}.hbc`), scriptOf(platform)];
  // The promise rejects when the compiler ends with a code other than zero, and that is how a
  // refusal reaches the caller.
  await promisify(execFile)(compiler, args);
}
