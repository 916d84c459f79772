import type { ContextMenuProps } from './contextMenu.types';

/** Phones have the long press, which a screen reader keeps to itself. */
export const contextMenuProps: ContextMenuProps = (open, label) =>
  open && label
    ? {
        accessibilityActions: [{ name: 'longpress', label }],
        onAccessibilityAction: () => open(),
      }
    : {};
