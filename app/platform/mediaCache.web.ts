import { blobStore } from './blobStore';
import { networkFailure } from './failure';
import { UNKNOWN_TYPE } from './files.types';
import { harmlessType, UTF8_TEXT } from './harmlessType';
import { heldPictures } from './heldPictures';
import type { MediaCache } from './mediaCache.types';
import { mediaElsewhere } from './mediaElsewhere';
import { isPortalPage } from './portalPage';
import { Refusal } from './refusal';

/** The browser's store takes any text for a key, so an address leads nowhere else. */
const FOLDER = 'media/';
const pathOf = (address: string) => FOLDER + address;

const running = new Map<string, Promise<string>>();
/** What comes after the rest was removed would stay, maybe with somebody else. */
let clearing = new AbortController();

const ENOUGH_TEXT = 64 * 1024;

/** Never the word of whoever sent it, which could make a page of it that runs. */
async function findType(content: Blob) {
  const type = harmlessType(content.type) ?? UNKNOWN_TYPE;
  if (type !== 'text/plain') return type;
  try {
    const beginning = await content.slice(0, ENOUGH_TEXT).arrayBuffer();
    new TextDecoder('utf-8', { fatal: true }).decode(beginning, { stream: true });
    return UTF8_TEXT;
  } catch {
    // Browsers recognise the older ways to write Chinese.
    return type;
  }
}

async function load(address: string, from: string, headers: Record<string, string>) {
  const path = pathOf(address);
  if (await blobStore.load(path)) return path;
  const { signal } = clearing;
  // Past the browser's own cache: where a player has begun the file, Firefox answers from it with a part (206).
  const response = await fetch(from, { headers, cache: 'no-store', signal }).catch(async (error) => {
    if (await mediaElsewhere.note(path, from, signal)) return undefined;
    throw networkFailure(error);
  });
  if (!response) return path;
  if (response.status !== 200) throw new Refusal({ status: response.status, data: {} });
  const blob = await response.blob();
  const beginning = new Uint8Array(await blob.slice(0, ENOUGH_TEXT).arrayBuffer());
  if (isPortalPage(address, beginning)) throw networkFailure('A page in place of the file');
  const type = await findType(blob);
  if (signal.aborted) throw networkFailure(signal.reason);
  await blobStore.save(path, new File([blob], 'media', { type }));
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
    return (await blobStore.load(pathOf(address))) && pathOf(address);
  },

  async remove(address) {
    await running.get(address)?.catch(() => {});
    mediaElsewhere.remove(pathOf(address));
    await blobStore.remove(pathOf(address));
  },

  clear() {
    clearing.abort();
    clearing = new AbortController();
    heldPictures.clear();
    mediaElsewhere.clear();
    return blobStore.removeAll(FOLDER);
  },
};
