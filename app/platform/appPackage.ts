import { File } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';

import type { DownloadAppPackage } from './appPackage.types';
import { networkFailure } from './failure';
import { fileAt, makeFolder, PACKAGES } from './fileLocation';

const PACKAGE_TYPE = 'application/vnd.android.package-archive';
const GRANT_READ = 1;

export const downloadAppPackage: DownloadAppPackage = async (url, { name, onProgress, signal }) => {
  // One is enough: an older package is of no use, and a part of one less.
  makeFolder(PACKAGES).delete();
  makeFolder(PACKAGES);
  const file = fileAt(`${PACKAGES}/${name}`);
  await File.downloadFileAsync(url, file, {
    signal,
    onProgress: ({ bytesWritten, totalBytes }) => {
      if (totalBytes > 0) onProgress(bytesWritten, totalBytes);
    },
  }).catch((error) => {
    throw networkFailure(error);
  });
  return {
    // The system's installer takes it only for this app and signed by its maker.
    async install() {
      await startActivityAsync('android.intent.action.VIEW', {
        data: file.contentUri,
        type: PACKAGE_TYPE,
        flags: GRANT_READ,
      });
    },
  };
};
