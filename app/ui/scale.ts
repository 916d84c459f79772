import { Dimensions } from 'react-native';

import { device } from '@/platform/device';

/** The window the designs were drawn for. */
const BASE = device.isTablet ? { width: 600, height: 800 } : { width: 375, height: 667 };

/** Measured upright, so that turning the device changes no size. */
function uprightWindow() {
  const { width, height } = Dimensions.get('window');
  return { width: Math.min(width, height), height: Math.max(width, height) };
}

export const scale = (size: number) => (uprightWindow().width / BASE.width) * size;

export const verticalScale = (size: number) => (uprightWindow().height / BASE.height) * size;

/** Follows the window's width by the given share only: for text. */
export const moderateScale = (size: number, factor = 0.5) => size + (scale(size) - size) * factor;
