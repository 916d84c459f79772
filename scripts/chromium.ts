import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import path from 'node:path';

const NAMES = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome'];

function isExecutable(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The browser for the end-to-end tests: CHROMIUM, else the first known one on the PATH. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  return NAMES.flatMap((name) => folders.map((folder) => path.join(folder, name))).find(isExecutable);
}

/** Installs Debian's Chromium where that is possible, else says how to get one and ends. */
export function requireChromium() {
  if (findChromium()) return;
  const canInstall = process.getuid?.() === 0 && isExecutable('/usr/bin/apt-get');
  if (canInstall) {
    console.log('Installing Chromium …');
    const install = 'apt-get update && apt-get install -y chromium-headless-shell';
    spawnSync('sh', ['-c', install], { stdio: ['ignore', 'ignore', 'inherit'] });
  }
  if (!findChromium()) {
    console.error(
      'No Chromium found: install one (Debian: apt install chromium) or set CHROMIUM to its path.',
    );
    process.exit(1);
  }
}
