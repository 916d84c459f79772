/*
 * Draws the strip beneath a message that began a thread: a pressable label, then the thread's
 * counts and follow bell. The message supplies the counts and the date of the last reply, whereas
 * the people taking part, the badge colour and the handlers come from the message context.
 * Counting and the follow state are left to ThreadSummary.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { type RowMessage, useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { ThreadSummary } from './ThreadSummary';

/** Under the first message of a thread. A press on the message opens the thread, as does its label for keys. */
export function ThreadStrip({ message }: { message: RowMessage }) {
  const { bubble, borderColor, actionTintColor } = useColors();
  // threadBadgeColor does two jobs: it colours the dot in the summary and adds the word for unread
  // to the spoken label, as in "Reply: 3, Unread".
  const { user, replies, onPress, threadBadgeColor, toggleFollowThread } = useMessageContext();
  const { id, tcount, tlm, msg } = message;
  // Only an exact 0 hides the strip. With tlm set and tcount missing it is drawn, and the spoken
  // label then carries no number.
  if (!tlm || tcount === 0) return null;
  return (
    <View style={[styles.strip, { backgroundColor: bubble, borderColor }]}>
      <MessagePartTouchable
        disabled={!onPress}
        onPress={onPress}
        accessibilityLabel={[`${i18n.t('Reply')}: ${tcount ?? ''}`, threadBadgeColor && i18n.t('Unread')]
          .filter(Boolean)
          .join(', ')}
        testID={`message-thread-button-${msg}`}
      >
        <Text style={[sharedStyles.textSemibold, styles.label, { color: actionTintColor }]}>
          {`${i18n.t('Reply')}:`}
        </Text>
      </MessagePartTouchable>
      <ThreadSummary
        item={{ id, tcount, replies }}
        userId={user.id}
        badgeColor={threadBadgeColor}
        toggleFollowThread={toggleFollowThread}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderWidth: 1,
    borderRadius: 4,
  },
  label: { fontSize: 12, lineHeight: 18 },
});
