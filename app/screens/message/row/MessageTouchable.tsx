import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { useColors } from '@/shell/theme';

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
  return (
    <Pressable
      accessible={false}
      focusable={false}
      disabled={(isInfo && !isThreadNamed) || archived || isPending}
      onPress={onPress}
      onLongPress={onLongPress}
      style={highlighted && { backgroundColor: highlightedBackground }}
    >
      {children}
    </Pressable>
  );
}
