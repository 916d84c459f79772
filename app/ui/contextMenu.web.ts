import type { MouseEvent } from 'react';

import type { ContextMenuProps } from './contextMenu.types';

export const contextMenuProps: ContextMenuProps = (open) =>
  open
    ? {
        onContextMenu(event: MouseEvent) {
          // A long press has already taken it.
          if (event.defaultPrevented) return;
          event.preventDefault();
          open();
        },
      }
    : {};
