import { isExtension } from '@/platform/extensionWindow';

export type Size = { width: number; height: number };
/** How a picture lies in its box: how much larger than it fits, and how far from the middle. */
export type View = { scale: number; x: number; y: number };

export const FITTING: View = { scale: 1, x: 0, y: 0 };
/** How much larger than its box a picture may become. */
const LARGEST = 8;
/** Higher than this many times its width, a picture that fits is a strip that nobody can read. */
const LONG = 3;
/** As many as a phone draws and keeps in memory without trouble: some 80 megabytes. The share window of iOS has 120 for all. */
const MOST_PIXELS = isExtension ? 6e6 : 20e6;
/** In a wide window it opens no wider than a page. */
const PAGE_WIDTH = 800;

/** The size at which a picture just fits its box. */
export function fitInto(box: Size, picture: Size): Size {
  'worklet';
  const scale = Math.min(box.width / picture.width, box.height / picture.height);
  return { width: picture.width * scale, height: picture.height * scale };
}

function limit(value: number, reach: number): number {
  'worklet';
  return Math.max(-reach, Math.min(reach, value));
}

/** How a picture lies at first: whole, or from its top on where it is as long as a screenshot of a whole chat. */
export function openAt(box: Size, picture: Size): View {
  'worklet';
  const fitted = fitInto(box, picture);
  const scale = Math.min(box.width, PAGE_WIDTH) / fitted.width;
  if (picture.height < LONG * picture.width || scale <= 1) return FITTING;
  return { scale, x: 0, y: (fitted.height * scale - box.height) / 2 };
}

/** A narrow picture may be brought as close as a wide one. */
export function largestScale(box: Size, fitted: Size): number {
  'worklet';
  return (LARGEST * box.width) / fitted.width;
}

/** How many times larger than it fits a phone has to lay a picture out so that it is sharp at a scale, in whole steps. */
export function findDetail(scale: number, fitted: Size, density: number): number {
  const most = Math.sqrt(MOST_PIXELS / (fitted.width * fitted.height)) / density;
  return Math.max(1, Math.min(Math.ceil(scale), Math.floor(most)));
}

/** No side of the picture comes further in than the edge of the box, or than the middle lets it. */
export function keepInside({ scale, x, y }: View, box: Size, fitted: Size): View {
  'worklet';
  const size = Math.max(1, scale);
  return {
    scale: size,
    x: limit(x, Math.max(0, (fitted.width * size - box.width) / 2)),
    y: limit(y, Math.max(0, (fitted.height * size - box.height) / 2)),
  };
}

/** Zooms so that what lies under a point, counted from the middle of the box, stays there. */
export function zoomAt(view: View, scale: number, point: { x: number; y: number }, largest: number): View {
  'worklet';
  const size = Math.max(1, Math.min(largest, scale));
  const factor = size / view.scale;
  return {
    scale: size,
    x: point.x - (point.x - view.x) * factor,
    y: point.y - (point.y - view.y) * factor,
  };
}
