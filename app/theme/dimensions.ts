/*
 * Shares the window's measures through a context, whose default is read once when the module
 * loads, and derives the orientation from whatever the nearest provider gives.
 */
import { createContext, useContext } from 'react';
import { Dimensions } from 'react-native';

export type WindowMetrics = { width: number; height: number; scale: number; fontScale: number };

export type DimensionsContextValue = WindowMetrics & { setDimensions?: (metrics: WindowMetrics) => void };

export const DimensionsContext = createContext<DimensionsContextValue>(Dimensions.get('window'));

export const useDimensions = () => useContext(DimensionsContext);

export function useOrientation() {
  const { width, height } = useDimensions();
  // A square window, say 600 by 600, counts as landscape.
  const isPortrait = height > width;
  return { isPortrait, isLandscape: !isPortrait };
}
