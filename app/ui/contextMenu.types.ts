/**
 * Answers what makes a pressable open its menu on a right click and with the keyboard's menu key. Touches are left to the
 * long press.
 */
export type ContextMenuProps = (open?: () => void) => object;
