import { device } from '@/platform/device';

export const ITEM_HEIGHT = 48;
export const HANDLE_HEIGHT = device.isAndroid ? 56 : 40;
/** The cancel button and the space around it. */
const CANCEL_HEIGHT = 64;

/** However long the list is, some of the screen below stays in sight. */
const HIGHEST = 16;
/** A sheet that would cover more of an upright window opens halfway. */
const MOST_AT_ONCE = 0.6;

type Measures = {
  window: { width: number; height: number };
  /** Of all rows. */
  rowsHeight: number;
  headerHeight?: number;
  hasCancel?: boolean;
  bottomInset?: number;
  handleHeight?: number;
};

/** Where the sheet's upper edge can rest: distances from the top of the window. */
export type SnapPoints = {
  /** Wide open. */
  top: number;
  /** Where it opens. */
  open: number;
  closed: number;
  /** All rows are in sight as soon as it is open. */
  fits: boolean;
};

export function getSnapPoints({
  window: { width, height },
  rowsHeight,
  headerHeight = 0,
  hasCancel = false,
  bottomInset = 0,
  handleHeight = HANDLE_HEIGHT,
}: Measures): SnapPoints {
  const content = rowsHeight + handleHeight + headerHeight + bottomInset + (hasCancel ? CANCEL_HEIGHT : 0);
  const top = Math.max(height - content, HIGHEST);
  const opensHalfway = height > width && height - top > MOST_AT_ONCE * height;
  return {
    top,
    open: opensHalfway ? height / 2 : top,
    closed: height,
    fits: !opensHalfway && height - top >= content,
  };
}
