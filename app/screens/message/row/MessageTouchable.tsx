/*
 * Wraps a message's parts in the surface that catches presses, and puts the handle in front of
 * them. The handlers come from the message context, the row's state from its facts. A failed
 * message gets a plain view without a press of its own; others get a Pressable that may be
 * disabled.
 */
import type { ReactNode } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';
import { contextMenuProps } from '@/ui/contextMenu';

import { useMessageContext } from '../MessageContext';
import type { MessageHost } from '../MessageHost';
import { MessageHandle } from './MessageHandle';
import type { RowFacts } from './types';

type Props = {
  facts: RowFacts;
  host: MessageHost;
  highlighted: boolean;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** The ground of a message. It takes the presses that none of the message's parts takes. */
export function MessageTouchable({ facts, host, highlighted, style, children }: Props) {
  const { highlightedBackground } = useColors();
  const { onPress, onLongPress, onErrorPress } = useMessageContext();
  const { message, isHeader, isInfo, isIgnored, isThreadNamed, isPending, hasFailed } = facts;
  // Shared by both branches, so a message keeps its test id, group margin and highlight when
  // sending fails.
  const ground = {
    testID: `message-${message.id}`,
    style: [style, isHeader && styles.group, highlighted && { backgroundColor: highlightedBackground }],
  };
  // What can be done with a failed message stands behind its own mark.
  if (hasFailed) {
    return (
      <View {...ground}>
        <MessageHandle facts={facts} host={host} onPress={onErrorPress} />
        {children}
      </View>
    );
  }
  // A line of information can be pressed only if it names a thread.
  const isDisabled = (isInfo && !isThreadNamed) || host.archived || isPending;
  const openMenu = isDisabled ? undefined : onLongPress;
  // Not accessible as a whole, because a Pressable would otherwise merge its children into one
  // element for screen readers. The ground is spread last, so its style and test id win.
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      disabled={isDisabled}
      {...contextMenuProps(openMenu)}
      onPress={onPress}
      onLongPress={onLongPress}
      {...ground}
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

const styles = StyleSheet.create({ group: { marginTop: 10 } });
