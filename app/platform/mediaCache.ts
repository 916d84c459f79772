import { CryptoDigestAlgorithm, digestStringAsync } from 'expo-crypto';
import { File } from 'expo-file-system';
import { Image } from 'expo-image';

import { networkFailure } from './failure';
import { fileAt, makeFolder, MEDIA } from './fileLocation';
import type { MediaCache } from './mediaCache.types';
import { isPortalPage } from './portalPage';
import { Refusal } from './refusal';
import { removeTemporaryFiles } from './temporaryFiles';

const EXTENSION = /\.[a-z0-9]{1,5}$/i;

/** Players go by the extension; nothing else of the address gets into the path. */
async function pathOf(address: string): Promise<string> {
  const digest = await digestStringAsync(CryptoDigestAlgorithm.SHA256, address);
  const extension = EXTENSION.exec(address.replace(/[?#].*$/, ''))?.[0] ?? '';
  return `${MEDIA}/${digest}${extension}`;
}

/** Only in its words does the system say that the server answered, but not with the file. */
const REFUSED = /response has status:? (\d+)/;

function explain(error: unknown): Error {
  const status = REFUSED.exec(String(error))?.[1];
  return status ? new Refusal({ status: Number(status), data: {} }) : networkFailure(error);
}

/** Android takes no address in which one of these signs stands behind the host as it is, as some servers write them. */
const REFUSED_SIGNS = /(?<!^\w+:\/\/[^/?#]*)[[\]\\^`{|}]/g;

/** What is larger is not read to find that out. */
const LARGEST_PAGE = 256 * 1024;

const running = new Map<string, Promise<string>>();
/** What comes after the rest was removed would stay, maybe with somebody else. */
let clearing = new AbortController();

async function load(address: string, from: string, headers: Record<string, string>): Promise<string> {
  const path = await pathOf(address);
  const target = fileAt(path);
  if (target.exists) return path;
  makeFolder(MEDIA);
  const { signal } = clearing;
  // A download that breaks off leaves a part behind, which must not pass for the file.
  const part = fileAt(`${path}.part`);
  const readable = from.replace(REFUSED_SIGNS, encodeURIComponent);
  await File.downloadFileAsync(readable, part, { headers, idempotent: true, signal }).catch((error) => {
    throw explain(error);
  });
  if (part.size <= LARGEST_PAGE && isPortalPage(address, await part.bytes())) {
    part.delete();
    throw networkFailure('A page in place of the file');
  }
  await part.move(target);
  return path;
}

export const mediaCache: MediaCache = {
  download(address, headers, { from = address } = {}) {
    const known = running.get(address);
    if (known) return known;
    const download = load(address, from, headers).finally(() => running.delete(address));
    running.set(address, download);
    return download;
  },

  async find(address) {
    const path = await pathOf(address);
    return fileAt(path).exists ? path : undefined;
  },

  async remove(address) {
    await running.get(address)?.catch(() => {});
    const file = fileAt(await pathOf(address));
    if (file.exists) file.delete();
  },

  async clear() {
    clearing.abort();
    clearing = new AbortController();
    makeFolder(MEDIA).delete();
    removeTemporaryFiles();
    // Whose a picture is can't be told here. Those of another workspace are loaded again when they are next looked at.
    await Promise.all([Image.clearMemoryCache(), Image.clearDiskCache()]);
  },
};
