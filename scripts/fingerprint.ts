import { createHash } from 'node:crypto';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import path from 'node:path';

const ROOT = path.resolve(__dirname, '..');

function* filesIn(entry: string): Generator<string> {
  if (!statSync(entry).isDirectory()) return yield entry;
  for (const name of readdirSync(entry).sort()) yield* filesIn(path.join(entry, name));
}

/** Changes with the app's sources and settings, and with what else a build is made of. */
export function fingerprint(...further: string[]): string {
  const sources = ['app', ...further, 'app.json', 'babel.config.js', 'metro.config.js', 'package-lock.json'];
  const hash = createHash('sha256');
  for (const source of sources) {
    for (const file of filesIn(path.join(ROOT, source))) {
      if (!/\.test\.tsx?$/.test(file)) hash.update(file).update(readFileSync(file));
    }
  }
  // The bundler reads further settings from these.
  for (const name of readdirSync(ROOT).sort()) {
    if (/^\.env(\.|$)/.test(name)) hash.update(name).update(readFileSync(path.join(ROOT, name)));
  }
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  return hash.update(JSON.stringify(settings.sort())).digest('hex');
}
