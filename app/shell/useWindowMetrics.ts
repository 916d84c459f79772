/*
 * Keeps the window's size in React state and tells the store from its width whether the
 * master-detail layout applies. A change event reaches the state through a debounced handler, the
 * new width yields the flag, and an effect dispatches the flag unless the layout is held.
 */
import { useEffect, useMemo, useState } from 'react';
import { Dimensions } from 'react-native';

import { debounce } from '@/lib/debounce';
import { useIsLayoutHeld } from '@/lib/heldLayout';
import { device } from '@/platform/device';
import { system } from '@/platform/system';

import { store } from '@/store';
import { setMasterDetail } from '@/store/actions/app';
import { MIN_WIDTH_MASTER_DETAIL_LAYOUT } from '@/theme/layout';

/**
 * The limit itself is excluded: a tablet exactly as wide as the minimum gets false.
 */
export const getMasterDetail = (width: number) => device.isTablet && width > MIN_WIDTH_MASTER_DETAIL_LAYOUT;

/** The window's size for every screen; a burst of changes, as in a rotation, costs one redraw. */
export function useWindowMetrics() {
  const [metrics, setDimensions] = useState(() => Dimensions.get('window'));

  useEffect(() => {
    system.lockToPortrait();
    const onChange = debounce(({ window }: { window: ReturnType<typeof Dimensions.get> }) => {
      system.lockToPortrait();
      setDimensions(window);
    });
    const subscription = Dimensions.addEventListener('change', onChange);
    return () => {
      onChange.stop();
      subscription.remove();
    };
  }, []);

  const isMasterDetail = getMasterDetail(metrics.width);
  const isHeld = useIsLayoutHeld();
  // A change during a hold goes undispatched, but the end of the hold runs this again with the
  // flag as it is by then.
  useEffect(() => {
    if (!isHeld) store.dispatch(setMasterDetail(isMasterDetail));
  }, [isMasterDetail, isHeld]);

  return useMemo(() => ({ ...metrics, setDimensions }), [metrics]);
}
