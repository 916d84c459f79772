import type { EdgeInsets } from 'react-native-safe-area-context';

import { device } from '@/platform/device';

const HEIGHT_IOS = 44;
const HEIGHT_IOS_PHONE_LANDSCAPE = 32;
const HEIGHT_OTHERS = 56;

export const headerHeight = device.isIOS ? HEIGHT_IOS : HEIGHT_OTHERS;

export function getHeaderHeight(isLandscape: boolean): number {
  return device.isIOS && isLandscape && !device.isTablet ? HEIGHT_IOS_PHONE_LANDSCAPE : headerHeight;
}

type TitleSurroundings = { insets: Pick<EdgeInsets, 'left' | 'right'>; numIconsRight: number };

/** Where a start-aligned title stands between the one button before it and those after it. */
export const getHeaderTitlePosition = ({ insets, numIconsRight }: TitleSurroundings) => ({
  start: insets.left + 60,
  end: insets.right + Math.max(45 * numIconsRight, 15),
});
