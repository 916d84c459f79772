// A browser's pictures that need a login. The page loads them itself and shows them from its memory: whoever copies, drags or
// opens a picture gets its address along.

import { guardLogin } from './guardLogin';
import { handedOutType } from './harmlessType';

type Request = { address: string; headers?: Record<string, string>; priority?: RequestPriority };

type Picture = {
  request: Request;
  /** Those who show it, or wait for it. */
  holders: Set<() => void>;
  loading: AbortController;
  /** What to show it by, once it has come. */
  source?: string;
  size: number;
  /** It may be shown again as it is. */
  isLasting: boolean;
  /** The browser loads it by its address, though the page may be able to read it. */
  isInDoubt: boolean;
};

/** In bytes. Whoever scrolls back finds the last ones as they were. */
const MOST_RESTING = 32 * 1024 * 1024;

const pictures = new Map<string, Picture>();
/** Those that nobody shows, the longest let go first. */
const resting = new Set<Picture>();
let restingSize = 0;

/** Folders whose files the page may not read, though the browser shows them: the server keeps them elsewhere. With the last refusal. */
const unreadable = new Map<string, number>();
/** After so long, one that is shown tells whether that has changed. */
const REFUSED_FOR_MS = 60_000;

/** Each file there stands under a number of its own, with its name behind it. */
const folderOf = (address: string) => address.split('?')[0]!.split('/').slice(0, -2).join('/');

/** A drawing may hold scripts. Opened in a tab, it would be a page of the app's own by any address but this. */
const toDataAddress = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });

function ask({ request: { address, ...options }, loading: { signal } }: Picture, cache?: RequestCache) {
  return fetch(address, { ...options, signal, cache });
}

async function load(picture: Picture, answer = ask(picture)) {
  const { address } = picture.request;
  const { signal } = picture.loading;
  try {
    const response = await answer;
    unreadable.delete(folderOf(address));
    const received = await response.blob();
    const content = received.slice(0, received.size, handedOutType(received.type));
    const isDrawing = content.type.startsWith('image/svg');
    const source = isDrawing ? await toDataAddress(content) : URL.createObjectURL(content);
    picture.source = source;
    if (resting.has(picture)) restingSize += content.size;
    picture.size = content.size;
    picture.isLasting &&= response.ok;
  } catch {
    // What is shown stays where it was only to be loaded anew.
    if (signal.aborted || picture.source?.startsWith('blob:')) return;
    // Where a server keeps its files elsewhere, a page may be forbidden to read what the browser still shows. It stays so, unless
    // the browser can't show it either: whoever scrolls back would wait for the same refusal each time.
    guardLogin();
    picture.source = address;
    picture.isInDoubt = true;
  }
  if (signal.aborted) remove(picture);
  else picture.holders.forEach((tell) => tell());
}

/**
 * The browser shows what the page failed to read: either the page may not, or the network was only away for a moment. The
 * browser may have kept it from before, so the second failure counts only after the server has answered.
 */
async function askAgain(picture: Picture) {
  const { address } = picture.request;
  const { signal } = picture.loading;
  try {
    await fetch(new URL(address).origin, { method: 'HEAD', mode: 'no-cors', cache: 'no-store', signal });
  } catch {
    picture.isLasting = false;
    return;
  }
  const answer = ask(picture, 'no-store');
  const response = await answer.catch(() => {});
  if (response?.ok) return load(picture, answer);
  if (response || signal.aborted) return;
  unreadable.set(folderOf(address), Date.now());
  picture.isInDoubt = true;
}

function begin(request: Request): Picture {
  const { address } = request;
  const loading = new AbortController();
  const isInDoubt = unreadable.has(folderOf(address));
  const picture: Picture = { request, holders: new Set(), loading, size: 0, isLasting: true, isInDoubt };
  pictures.set(address, picture);
  if (isInDoubt) picture.source = address;
  else void load(picture);
  return picture;
}

function remove(picture: Picture) {
  picture.loading.abort();
  if (resting.delete(picture)) restingSize -= picture.size;
  if (picture.source?.startsWith('blob:')) URL.revokeObjectURL(picture.source);
  const { address } = picture.request;
  if (pictures.get(address) === picture) pictures.delete(address);
}

function letGo(picture: Picture) {
  if (picture.holders.size > 0 || resting.has(picture)) return;
  if (!picture.source || !picture.isLasting) return remove(picture);
  resting.add(picture);
  restingSize += picture.size;
  for (const oldest of resting) {
    if (restingSize <= MOST_RESTING) return;
    remove(oldest);
  }
}

export const heldPictures = {
  /** What to show a picture by, if it is here. */
  find: (address: string): string | undefined => pictures.get(address)?.source,

  /** Loads a picture unless it is here, and keeps it until the answer is called. */
  hold(request: Request, onCome: () => void): () => void {
    const picture = pictures.get(request.address) ?? begin(request);
    if (resting.delete(picture)) restingSize -= picture.size;
    picture.holders.add(onCome);
    return () => {
      picture.holders.delete(onCome);
      // A view that is only drawn anew takes it up again at once.
      queueMicrotask(() => letGo(picture));
    };
  },

  /** The browser has shown it. */
  confirm(address: string) {
    const picture = pictures.get(address);
    const refusedAt = unreadable.get(folderOf(address)) ?? -Infinity;
    if (!picture?.isInDoubt || Date.now() - refusedAt < REFUSED_FOR_MS) return;
    picture.isInDoubt = false;
    void askAgain(picture);
  },

  /** It couldn't be shown: the next attempt loads it anew. */
  giveUp(address: string) {
    const picture = pictures.get(address);
    if (!picture) return;
    picture.isLasting = false;
    // Nor does it tell any more who may read what.
    if (picture.source === address) unreadable.delete(folderOf(address));
  },

  /** The browser has lost what the page had in its memory, save for what is drawn already. */
  loadAnew() {
    resting.forEach(remove);
    for (const picture of pictures.values()) if (picture.source?.startsWith('blob:')) void load(picture);
  },

  /** Keeps none longer than it is shown. */
  clear() {
    for (const picture of pictures.values()) picture.isLasting = false;
    resting.forEach(remove);
    unreadable.clear();
  },
};
