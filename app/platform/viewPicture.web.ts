import type { TakePicture } from './viewPicture.types';

/** Pixels for each of the page's, so that the picture is as sharp on other screens. */
const SCALE = 3;

/** A browser can't take one: the part is drawn once more, by code that is loaded only for that. */
export const takePicture: TakePicture = async (view) => {
  const { default: draw } = await import('html2canvas');
  const element = view.current as unknown as HTMLElement;
  const canvas = await draw(element, { scale: SCALE, useCORS: true, logging: false });
  return canvas.toDataURL('image/jpeg', 0.9);
};
