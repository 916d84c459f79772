import { createContext, useContext } from 'react';

import { useColors } from '@/theme';
import type { ThemeColors } from '@/theme/colors';

/** Whether what is drawn stands on the ground of the user's own messages, which is the same in every theme. */
export const OwnBubbleContext = createContext(false);

/** The colours of the theme, readable on the bubble that the part stands in. */
export function useBubbleColors(): ThemeColors {
  const colors = useColors();
  const isOwn = useContext(OwnBubbleContext);
  if (!isOwn) return colors;
  const { ownBubble, ownBubbleText, ownBubbleAuxiliary, ownBubbleLink } = colors;
  return {
    ...colors,
    bubble: ownBubble,
    borderColor: ownBubble,
    bodyText: ownBubbleText,
    titleText: ownBubbleText,
    auxiliaryText: ownBubbleAuxiliary,
    bubbleAuxiliary: ownBubbleAuxiliary,
    bubbleTime: ownBubbleAuxiliary,
    tintColor: ownBubbleLink,
    actionTintColor: ownBubbleLink,
    mentionMeColor: ownBubbleText,
    mentionText: ownBubbleLink,
    hashtagText: ownBubbleLink,
  };
}
