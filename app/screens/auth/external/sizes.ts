import { growWithText } from '@/ui/growWithText';

export const ROW_HEIGHT = growWithText(48);
export const ROW_SPACE = 10;
/** How many buttons show until the user asks for more. */
export const FEW = 3;

const BUTTON = 60;
const DIVIDER = 68;

export const listHeight = (count: number) => count * (ROW_HEIGHT + ROW_SPACE);

/** Of the buttons with what follows them, to keep their place while their code loads. */
export function blockHeight(count: number, separator: boolean) {
  if (!separator) return listHeight(count);
  return count > FEW ? listHeight(FEW) + BUTTON + DIVIDER : listHeight(count) + DIVIDER;
}
