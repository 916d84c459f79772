import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { useColors } from '@/theme';
import { contextMenuProps } from '@/ui/contextMenu';

import { useMessageContext } from '../MessageContext';
import type { MessageHost } from '../MessageHost';
import { MessageHandle } from './MessageHandle';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; host: MessageHost; highlighted: boolean; children: ReactNode };

/** Takes the presses that none of a message's parts takes. */
export function MessageTouchable({ facts, host, highlighted, children }: Props) {
  const { highlightedBackground } = useColors();
  const { onPress, onLongPress } = useMessageContext();
  const { isInfo, isIgnored, isThreadNamed, isPending, hasFailed } = facts;
  // What can be done with a failed message stands behind its own mark.
  if (hasFailed) {
    return (
      <View>
        <MessageHandle facts={facts} host={host} />
        {children}
      </View>
    );
  }
  const isDisabled = (isInfo && !isThreadNamed) || host.archived || isPending;
  const openMenu = isDisabled ? undefined : onLongPress;
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      disabled={isDisabled}
      {...contextMenuProps(openMenu)}
      onPress={onPress}
      onLongPress={onLongPress}
      style={highlighted && { backgroundColor: highlightedBackground }}
    >
      {!isInfo && (
        <MessageHandle
          facts={facts}
          host={host}
          onPress={!isDisabled && (isIgnored || host.onPress) ? onPress : openMenu}
          onLongPress={openMenu}
        />
      )}
      {children}
    </Pressable>
  );
}
