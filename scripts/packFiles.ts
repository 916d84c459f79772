import { readdirSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

/** What isn't compressed by its own format. */
const PACKABLE = /\.(css|html|js|json|svg|ttf|txt|wasm|webmanifest)$/;
/** Less than this fits into the first packets of an answer anyway. */
const LEAST_BYTES = 1000;

const pack = {
  gz: (data: Buffer) => promisify(gzip)(data, { level: constants.Z_BEST_COMPRESSION }),
  br: (data: Buffer) =>
    promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_SIZE_HINT]: data.length } }),
};

/** Puts a compressed copy beside each file that gains by it, so that a server need not compress at each request. */
export async function packFiles(folder: string): Promise<void> {
  const names = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) =>
    PACKABLE.test(name),
  );
  await Promise.all(
    names.map(async (name) => {
      const file = path.join(folder, name);
      const data = await readFile(file);
      if (data.length < LEAST_BYTES) return;
      await Promise.all(
        Object.entries(pack).map(async ([ending, compress]) => {
          const packed = await compress(data);
          if (packed.length < data.length) await writeFile(`${file}.${ending}`, packed);
        }),
      );
    }),
  );
}
