import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';

import { useAppSelector } from '@/store';
import type { UnreadCounts } from '@/store/types';

import { UnreadCountBadge } from '../shared/UnreadCountBadge';

type Props = { type: keyof UnreadCounts; styleObj?: StyleProp<ViewStyle> };

/** What is unread in one tab of the rooms list, or in all. Floats in the corner of its parent. */
export function UnreadNumberBadge({ type, styleObj }: Props) {
  const unread = useAppSelector((state) => state.unreadNumber[type]);
  return <UnreadCountBadge small unread={unread} style={[styles.badge, styleObj]} />;
}

const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: 5,
    end: 10,
    minWidth: 17,
    minHeight: 17,
    borderRadius: 8.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
