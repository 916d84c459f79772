import type { ContextMenuProps } from './contextMenu.types';

/** Phones have the long press. */
export const contextMenuProps: ContextMenuProps = () => ({});
