import { Directory, File, Paths } from 'expo-file-system';

import { UNNAMED } from './files.types';
import { sharedFolder } from './sharedFolder';

export const KEPT = 'kept';
export const MEDIA = 'media';
/** Newer versions of this app. */
export const PACKAGES = 'packages';

/**
 * Where a lasting path leads on this phone today: an update of the app may move its folders. What is kept must stay;
 * what can be downloaded again is the system's to clear.
 */
const folderOf = (path: string) =>
  [MEDIA, PACKAGES].some((folder) => path.startsWith(`${folder}/`))
    ? Paths.cache
    : (sharedFolder ?? Paths.document);

/** Written in full: put together from parts, an address keeps signs such as "[" and "|", which Android can't read. */
const addressOf = (path: string) =>
  folderOf(`${path}/`).uri + path.split('/').map(encodeURIComponent).join('/');

export const fileAt = (path: string) => new File(addressOf(path));

export function makeFolder(path: string): Directory {
  const folder = new Directory(addressOf(path));
  folder.create({ intermediates: true, idempotent: true });
  return folder;
}

const MAX_NAME = 80;

/** A file is known elsewhere by its name on the disk, which allows less than a user does; the extension stays. */
export const diskName = (name: string) =>
  name
    .replace(/[/\\:"\u0000-\u001f]/g, '_')
    .replace(/^\.+/, '')
    .slice(-MAX_NAME)
    // Of an emoji that was cut through, no address can be made.
    .replace(/[\ud800-\udfff]/gu, '_') || UNNAMED;
