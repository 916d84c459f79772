import type { MouseEvent } from 'react';

import type { ContextMenuProps } from './contextMenu.types';

export const contextMenuProps: ContextMenuProps = (open) =>
  open
    ? {
        onContextMenu(event: MouseEvent) {
          // A long press has already taken it, or there is none.
          if (event.defaultPrevented || (event.nativeEvent as PointerEvent).pointerType === 'touch') return;
          event.preventDefault();
          open();
        },
      }
    : {};
