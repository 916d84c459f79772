import { randomUUID } from 'expo-crypto';
import { File, UploadTask, UploadType } from 'expo-file-system';
import { AppState } from 'react-native';

import { device } from './device';
import { diskName, fileAt, KEPT, makeFolder } from './fileLocation';
import { type Files, UNKNOWN_TYPE } from './files.types';

export const files: Files = {
  async keep({ uri, name, type, width, height }) {
    const source = new File(uri);
    const shownName = diskName(name ?? source.name);
    const folder = `${KEPT}/${randomUUID()}`;
    makeFolder(folder);
    const path = `${folder}/${shownName}`;
    const file = fileAt(path);
    await source.copy(file);
    return {
      path,
      name: shownName,
      // Android knows what another app says of it, and finds the type of a copy only where its name is plain.
      type: type ?? (source.type || file.type || UNKNOWN_TYPE),
      size: file.size,
      width,
      height,
    };
  },

  async remove(path) {
    const folder = fileAt(path).parentDirectory;
    if (folder.exists) folder.delete();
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
