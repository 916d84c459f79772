import type { DownloadAppPackage } from './appPackage.types';
import { networkFailure } from './failure';

/** A page can't install anything: it saves the package for the user. */
export const downloadAppPackage: DownloadAppPackage = async (url, { name, onProgress, signal }) => {
  const content = await new Promise<Blob>((resolve, reject) => {
    // `fetch` has no word on the progress.
    const request = new XMLHttpRequest();
    request.open('GET', url);
    request.responseType = 'blob';
    request.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress(loaded, total);
    };
    request.onload = () =>
      request.status === 200 ? resolve(request.response) : reject({ status: request.status, data: {} });
    request.onerror = request.onabort = () => reject(networkFailure('The download broke off'));
    signal.addEventListener('abort', () => request.abort());
    request.send();
  });
  const link = document.createElement('a');
  // For as long as the page is open: the user may save it again.
  link.href = URL.createObjectURL(content);
  link.download = name;
  return {
    async install() {
      link.click();
    },
  };
};
