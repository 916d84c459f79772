/*
 * Turns file paths into the addresses that the app sees and back again, and finds a media type by
 * a file's ending. A path goes out through `toUri` or `toContentUri`, and `toPath` accepts both
 * forms.
 */
import path from 'node:path';

const MIME_TYPES: Record<string, string> = {
  '.aac': 'audio/aac',
  '.apk': 'application/vnd.android.package-archive',
  '.heic': 'image/heic',
  '.jpg': 'image/jpeg',
  '.mp4': 'video/mp4',
  '.pdf': 'application/pdf',
  '.txt': 'text/plain',
};

export const typeOf = (file: string): string | undefined => MIME_TYPES[path.extname(file).toLowerCase()];

export const toUri = (file: string) => `file://${file.split('/').map(encodeURIComponent).join('/')}`;

/** Android reads addresses with `java.net.URI`, which refuses all other signs behind the host. */
const READ_BY_JAVA = /^\w+:(?:\/\/[^/?#]*)?(?:[\w.~!*'():@&=+$,;/?#-]|%[\da-f]{2}|[^\0-\x9f\p{Z}])*$/iu;

export function checkForJava(uri: string) {
  if (!READ_BY_JAVA.test(uri)) throw new Error(`Illegal character in path: ${uri}`);
}

const OTHERS = 'content://files/';

/** How Android names what one app hands to another. */
export const toContentUri = (file: string) => toUri(file).replace('file:///', OTHERS);
export const isOthers = (uri: string) => uri.startsWith(OTHERS);

export function toPath(address: string): string {
  const uri = address.replace(OTHERS, 'file:///');
  if (!uri.startsWith('file:/')) throw new Error(`No address of a file: ${uri}`);
  // One closing slash goes, but the root `/` stays, since the pattern wants a character before it.
  return decodeURIComponent(new URL(uri).pathname).replace(/(.)\/$/, '$1');
}
