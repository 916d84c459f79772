/**
 * Answers what makes a pressable open its menu on a right click and with the keyboard's menu key. Touches are left to the
 * long press. Under the label, a phone's screen reader offers it too.
 */
export type ContextMenuProps = (open?: () => void, label?: string) => object;
