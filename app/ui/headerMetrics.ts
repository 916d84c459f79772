import type { EdgeInsets } from 'react-native-safe-area-context';

import { device } from '@/platform/device';

export const headerHeight = device.isIOS ? 44 : 56;

type TitleSurroundings = { insets: Pick<EdgeInsets, 'left' | 'right'>; numIconsRight: number };

/** Where a start-aligned title stands between the one button before it and those after it. */
export const getHeaderTitlePosition = ({ insets, numIconsRight }: TitleSurroundings) => ({
  start: insets.left + 60,
  end: insets.right + Math.max(45 * numIconsRight, 15),
});
