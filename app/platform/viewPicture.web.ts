import type { TakePicture } from './viewPicture.types';

/** Pixels for each of the page's, so that the picture is as sharp on other screens. */
const SCALE = 3;

/** Whether the page may copy a picture that the browser shows, which its server decides. */
const isReadable = (address: string) =>
  new Promise<boolean>((resolve) => {
    const copy = new Image();
    copy.crossOrigin = 'anonymous';
    copy.onload = () => resolve(true);
    copy.onerror = () => resolve(false);
    copy.src = address;
  });

/** A browser can't take one: the part is drawn once more, by code that is loaded only for that. */
export const takePicture: TakePicture = async (view) => {
  const { default: draw } = await import('html2canvas');
  const element = view.current as unknown as HTMLElement;
  // What can't be copied is left out without a word, which only those may be that say nothing themselves.
  const telling = [...element.querySelectorAll('img')].filter(({ alt }) => alt);
  const readable = await Promise.all(telling.map(({ currentSrc }) => isReadable(currentSrc)));
  if (readable.includes(false)) throw new Error('A picture can not be copied');
  const canvas = await draw(element, { scale: SCALE, useCORS: true, logging: false });
  return canvas.toDataURL('image/jpeg', 0.9);
};
