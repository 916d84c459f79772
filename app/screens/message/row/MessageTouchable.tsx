import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { useColors } from '@/theme';
import { contextMenuProps } from '@/ui/contextMenu';

import { useMessageContext } from '../MessageContext';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; archived?: boolean; highlighted: boolean; children: ReactNode };

/** Takes the presses that none of a message's parts takes. */
export function MessageTouchable({ facts, archived, highlighted, children }: Props) {
  const { highlightedBackground } = useColors();
  const { onPress, onLongPress } = useMessageContext();
  const { isInfo, isThreadNamed, isPending, hasFailed } = facts;
  // What can be done with a failed message stands behind its own mark.
  if (hasFailed) return <View>{children}</View>;
  const isDisabled = (isInfo && !isThreadNamed) || archived || isPending;
  const openMenu = isDisabled ? undefined : onLongPress;
  return (
    <Pressable
      accessible={false}
      tabIndex={openMenu ? 0 : -1}
      disabled={isDisabled}
      {...contextMenuProps(openMenu)}
      onPress={onPress}
      onLongPress={onLongPress}
      style={highlighted && { backgroundColor: highlightedBackground }}
    >
      {children}
    </Pressable>
  );
}
