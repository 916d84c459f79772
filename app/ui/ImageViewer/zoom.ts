export type Size = { width: number; height: number };
/** How a picture lies in its box: how much larger than it fits, and how far from the middle. */
export type View = { scale: number; x: number; y: number };

export const FITTING: View = { scale: 1, x: 0, y: 0 };
const LARGEST = 8;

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

/** No side of the picture comes further in than the edge of the box, or than the middle lets it. */
export function keepInside({ scale, x, y }: View, box: Size, fitted: Size): View {
  'worklet';
  const size = Math.max(1, Math.min(LARGEST, scale));
  return {
    scale: size,
    x: limit(x, Math.max(0, (fitted.width * size - box.width) / 2)),
    y: limit(y, Math.max(0, (fitted.height * size - box.height) / 2)),
  };
}

/** Zooms so that what lies under a point, counted from the middle of the box, stays there. */
export function zoomAt(view: View, scale: number, point: { x: number; y: number }): View {
  'worklet';
  const size = Math.max(1, Math.min(LARGEST, scale));
  const factor = size / view.scale;
  return {
    scale: size,
    x: point.x - (point.x - view.x) * factor,
    y: point.y - (point.y - view.y) * factor,
  };
}
