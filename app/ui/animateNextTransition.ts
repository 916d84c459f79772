import { LayoutAnimation } from 'react-native';

import { debounce } from '@/lib/debounce';
import { device } from '@/platform/device';

const DURATION = 200;

const fade = { type: LayoutAnimation.Types.easeInEaseOut, property: LayoutAnimation.Properties.opacity };

/** Called just before a state change, makes the layout it brings about move and fade. iOS only. */
export const animateNextTransition = debounce(
  () => {
    if (!device.isIOS) return;
    LayoutAnimation.configureNext({
      duration: DURATION,
      create: fade,
      update: { type: LayoutAnimation.Types.easeInEaseOut },
      delete: fade,
    });
  },
  DURATION,
  true,
);
