/*
 * Shows a thread's figures in one row: replies, people, an optional unread dot and a bell for
 * following. Whether the user follows is derived from the list of user ids in replies and is not
 * stored, so the bell changes when new props bring a changed list. A press on the bell only
 * reports to the caller.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import i18n from '@/i18n';
import { UnreadDot } from '@/screens/shared/UnreadDot';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  item: { id: string; tcount?: number | null; replies?: string[] | null };
  userId?: string;
  /** Marks unread replies. */
  badgeColor?: string;
  /**
   * Gets the state as it was before the press, so true means that the user follows the thread now
   * and asks to stop.
   */
  toggleFollowThread?: (isFollowing: boolean, tmid: string) => void;
  style?: StyleProp<ViewStyle>;
};

/**
 * Keeps the counter narrow by naming a passed threshold: 99 stays "99", 100 to 999 give "+99", and
 * from 1000 on it is "+999".
 */
export function shortCount(count: number): string {
  if (count >= 1000) return '+999';
  return count >= 100 ? '+99' : String(count);
}

/** How many replies a thread has, how many people take part, and whether the user follows it. */
export const ThreadSummary = memo(function ThreadSummary(props: Props) {
  const { item, userId, badgeColor, toggleFollowThread, style } = props;
  const { bubbleAuxiliary, auxiliaryTintColor } = useColors();
  // Anything but an array counts as nobody, so the people counter shows 0 where the reply counter
  // may stay blank.
  const people = Array.isArray(item.replies) ? item.replies : [];
  const isFollowing = Boolean(userId && people.includes(userId));

  // A null or missing count leaves the icon with empty text, which keeps "unknown" apart from 0.
  const counter = (icon: 'threads' | 'user', count?: number | null) => (
    <View style={styles.counter}>
      <CustomIcon name={icon} size={20} color={bubbleAuxiliary} />
      <Text style={[sharedStyles.textSemibold, styles.count, { color: bubbleAuxiliary }]}>
        {count == null ? '' : shortCount(count)}
      </Text>
    </View>
  );
  // Built once for both cases: inside a Touchable when toggleFollowThread is given, otherwise as a
  // mere sign of the state.
  const bell = (
    <CustomIcon
      name={isFollowing ? 'notification' : 'notification-disabled'}
      size={20}
      color={auxiliaryTintColor}
    />
  );

  return (
    <View style={[styles.row, style]}>
      {counter('threads', item.tcount)}
      {counter('user', people.length)}
      {badgeColor ? <UnreadDot color={badgeColor} /> : null}
      {toggleFollowThread ? (
        <Touchable
          onPress={() => toggleFollowThread(isFollowing, item.id)}
          hitSlop={13}
          accessibilityLabel={i18n.t('Following_thread')}
          accessibilityState={{ selected: isFollowing }}
          testID={`thread-follow-${item.id}`}
        >
          {bell}
        </Touchable>
      ) : (
        bell
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  counter: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  count: { fontSize: 12, lineHeight: 16 },
});
