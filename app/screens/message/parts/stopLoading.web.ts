import type { StopLoading } from './stopLoading.types';

/** A browser goes on loading for what has left the page. */
export const stopLoading: StopLoading = (view) => {
  const frame = view as HTMLElement | null;
  if (!frame || frame.isConnected) return;
  for (const element of frame.querySelectorAll<HTMLImageElement | HTMLVideoElement>('img, video')) {
    element.removeAttribute('src');
    if ('load' in element) element.load();
  }
};
