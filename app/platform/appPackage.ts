import { File } from 'expo-file-system';

import { networkFailure } from './failure';
import { fileAt, makeFolder, PACKAGES } from './fileLocation';
import { viewFile } from './viewFile';

export type AppPackage = {
  /** Hands the package to whoever installs it; what that finds wrong with it, it tells by itself. */
  install(): Promise<void>;
};

type DownloadOptions = {
  /** Of the file. */
  name: string;
  /** In bytes, once the size of the whole is known. */
  onProgress(loaded: number, total: number): void;
  signal: AbortSignal;
};

const PACKAGE_TYPE = 'application/vnd.android.package-archive';

/** Loads a newer version of this app. Resolves only with a complete package. */
export async function downloadAppPackage(
  url: string,
  { name, onProgress, signal }: DownloadOptions,
): Promise<AppPackage> {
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
      await viewFile(file, PACKAGE_TYPE);
    },
  };
}
