import { readFileSync } from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';

import { buildWeb, WEB_BUILD } from './buildWeb';

/** What the browser may have to fetch before the app starts, compressed. */
const MOST_KILOBYTES = 900;

buildWeb();
const page = readFileSync(path.join(WEB_BUILD, 'index.html'), 'utf8');
const scripts = [...page.matchAll(/<script[^>]* src="([^"]+)"/g)].map(([, address]) => address!);
const files = ['index.html', ...scripts].map((name) => readFileSync(path.join(WEB_BUILD, name)));
const kilobytes = Math.ceil(files.reduce((sum, file) => sum + gzipSync(file).length, 0) / 1000);

console.log(`First download of the browser app: ${kilobytes} kB compressed (at most ${MOST_KILOBYTES})`);
if (!scripts.length || kilobytes > MOST_KILOBYTES) process.exitCode = 1;
