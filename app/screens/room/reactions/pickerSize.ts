/*
 * Gives the picker a fixed size in the master-detail layout, and otherwise one that leaves a
 * margin within the window.
 */
import { device } from '@/platform/device';

const MARGIN = device.isAndroid ? 40 : 20;
const ON_TABLET = { width: 400, height: 400 };

export function getPickerSize(
  window: { width: number; height: number },
  isMasterDetail: boolean,
  margin = MARGIN,
): { width: number; height: number } {
  if (isMasterDetail) return ON_TABLET;
  // The shorter side limits the height, so the picker also fits a phone held sideways.
  return { width: window.width - margin, height: Math.min(window.width, window.height) - 2 * margin };
}
