// A browser's pictures that need a login. The page loads them itself and shows them from its memory: whoever copies, drags or
// opens a picture gets its address along.

import { guardLogin } from './guardLogin';
import { handedOutType } from './harmlessType';

type Request = { address: string; headers?: Record<string, string>; priority?: RequestPriority };

type Picture = {
  address: string;
  /** Those who show it, or wait for it. */
  holders: Set<() => void>;
  loading: AbortController;
  /** What to show it by, once it has come. */
  source?: string;
  size: number;
  /** It may be shown again as it is. */
  isLasting: boolean;
};

/** In bytes. Whoever scrolls back finds the last ones as they were. */
const MOST_RESTING = 32 * 1024 * 1024;

const pictures = new Map<string, Picture>();
/** Those that nobody shows, the longest let go first. */
const resting = new Set<Picture>();
let restingSize = 0;

/** A drawing may hold scripts. Opened in a tab, it would be a page of the app's own by any address but this. */
const toDataAddress = (content: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });

async function load(picture: Picture, { address, headers, priority }: Request) {
  const { signal } = picture.loading;
  try {
    const response = await fetch(address, { headers, priority, signal });
    const received = await response.blob();
    const content = received.slice(0, received.size, handedOutType(received.type));
    const isDrawing = content.type.startsWith('image/svg');
    const source = isDrawing ? await toDataAddress(content) : URL.createObjectURL(content);
    picture.source = source;
    picture.size = content.size;
    picture.isLasting &&= response.ok;
  } catch {
    if (signal.aborted) return;
    // Where a server keeps its files elsewhere, a page may be forbidden to read what the browser still shows. It stays so, unless
    // the browser can't show it either: whoever scrolls back would wait for the same refusal each time.
    guardLogin();
    picture.source = address;
  }
  if (signal.aborted) remove(picture);
  else picture.holders.forEach((tell) => tell());
}

function begin(request: Request): Picture {
  const { address } = request;
  const loading = new AbortController();
  const picture: Picture = { address, holders: new Set(), loading, size: 0, isLasting: true };
  pictures.set(address, picture);
  void load(picture, request);
  return picture;
}

function remove(picture: Picture) {
  picture.loading.abort();
  if (resting.delete(picture)) restingSize -= picture.size;
  if (picture.source?.startsWith('blob:')) URL.revokeObjectURL(picture.source);
  if (pictures.get(picture.address) === picture) pictures.delete(picture.address);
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

  /** It couldn't be shown: the next attempt loads it anew. */
  giveUp(address: string) {
    const picture = pictures.get(address);
    if (picture) picture.isLasting = false;
  },

  /** Keeps none longer than it is shown. */
  clear() {
    for (const picture of pictures.values()) picture.isLasting = false;
    resting.forEach(remove);
  },
};
