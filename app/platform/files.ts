import { randomUUID } from 'expo-crypto';
import { File, UploadTask, UploadType } from 'expo-file-system';
import { AppState } from 'react-native';

import { device } from './device';
import { diskName, fileAt, KEPT, makeFolder } from './fileLocation';
import { type Files, UNKNOWN_TYPE } from './files.types';
import { removeOldUploads } from './temporaryFiles';

/** The folders of this run. */
const held = new Set<string>();

const SHARED = 'shared-';
/** Nobody can tell here whether a share window is still open. */
const LONGEST_SHARING = 24 * 3_600_000;
let lastSharingEnd = 0;

const isShared = (folder: string) => folder.startsWith(SHARED);
const isHeld = (folder: string) =>
  held.has(folder) ||
  (isShared(folder) &&
    parseInt(folder.slice(SHARED.length)) > Math.max(lastSharingEnd, Date.now() - LONGEST_SHARING));

/** No share window needs what was handed over until now, unless it is being sent. */
export function endSharing() {
  lastSharingEnd = Date.now();
  for (const folder of held) if (isShared(folder)) held.delete(folder);
}

export const files: Files = {
  async keep({ uri, name, type, width, height, isTemporary, isShared: isHandedOver }) {
    const source = new File(uri);
    const shownName = diskName(name ?? source.name);
    const folder = isHandedOver ? `${SHARED}${Date.now()}-${randomUUID()}` : randomUUID();
    held.add(folder);
    makeFolder(`${KEPT}/${folder}`);
    const path = `${KEPT}/${folder}/${shownName}`;
    const file = fileAt(path);
    // Another app knows it better than the names of files do.
    const givenType = type ?? source.type;
    if (isTemporary && uri.startsWith('file:')) await source.move(file);
    else await source.copy(file);
    return {
      path,
      name: shownName,
      // Android finds the type of its own files only where their names are plain.
      type: givenType || file.type || UNKNOWN_TYPE,
      size: file.size,
      width,
      height,
    };
  },

  async remove(path) {
    const folder = fileAt(path).parentDirectory;
    if (folder.exists) folder.delete();
  },

  async removeLeft(findUsed) {
    removeOldUploads();
    const left = makeFolder(KEPT)
      .list()
      .filter(({ name }) => !isHeld(name));
    if (!left.length) return;
    const used = new Set((await findUsed()).map((path) => path.split('/')[1]));
    for (const folder of left) if (!used.has(folder.name)) folder.delete();
  },

  uri: (path) => fileAt(path).uri,

  // iOS finishes them while the app sleeps, when nobody could begin the next.
  uploadsAtOnce: device.isIOS ? Infinity : 1,

  upload({ url, headers, fields, path, type, onProgress }) {
    const task = new UploadTask(fileAt(path), url, {
      uploadType: UploadType.MULTIPART,
      headers,
      fieldName: 'file',
      parameters: fields,
      mimeType: type,
      // The share window of iOS may not leave an upload to the system; it stays open for it.
      sessionType: AppState.currentState === 'extension' ? 'foreground' : 'background',
      onProgress: ({ bytesSent, totalBytes }) => onProgress(bytesSent, totalBytes),
    });
    return { done: task.uploadAsync(), cancel: () => task.cancel() };
  },
};
