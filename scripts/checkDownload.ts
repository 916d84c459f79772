import { readdirSync, readFileSync, statSync } from 'node:fs';
import path from 'node:path';

import { buildWeb, WEB_BUILD } from './buildWeb';

/** What the browser may have to fetch before the first room is listed, compressed. */
const MOST_KILOBYTES = 1300;

/** The database's engine and the worker it runs in, which the app's script loads by itself. */
const ENGINE = [/\/wa-sqlite\.\w+\.wasm$/, /\/worker-\w+\.js$/];

async function main() {
  await buildWeb();
  const built = readdirSync(WEB_BUILD, { recursive: true, encoding: 'utf8' });
  const page = readFileSync(path.join(WEB_BUILD, 'index.html'), 'utf8');
  const scripts = [...page.matchAll(/<script[^>]* src="([^"]+)"/g)].map(([, address]) => address!);
  const engine = ENGINE.map((pattern) => {
    const name = built.find((file) => pattern.test(file));
    if (!name) throw new Error(`The build has no file like ${pattern}`);
    return name;
  });
  if (!scripts.length) throw new Error('The page loads no script');

  const sizes = ['index.html', ...scripts, ...engine].map(
    (name) => statSync(path.join(WEB_BUILD, `${name}.gz`)).size,
  );
  const kilobytes = Math.ceil(sizes.reduce((sum, size) => sum + size, 0) / 1000);
  console.log(`First download of the browser app: ${kilobytes} kB compressed (at most ${MOST_KILOBYTES})`);
  if (kilobytes > MOST_KILOBYTES) process.exitCode = 1;
}

void main();
