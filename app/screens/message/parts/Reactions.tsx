/*
 * Shows a message's reactions as a wrapping row of chips, each with an emoji and the number of
 * people who chose it. The list comes in as a prop, while the user and the handlers come from the
 * message context, which also decides whether a last chip for adding a reaction appears. Chips
 * hold no state: a press passes the emoji to the context's handler, and a changed count has to
 * arrive through new props.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { Reaction } from '@/database';
import i18n from '@/i18n';
import { useColors } from '@/theme';
import { contextMenuProps } from '@/ui/contextMenu';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { Emoji } from '../emoji/Emoji';
import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';

/** What people answered with an emoji, and how many. */
export const Reactions = memo(function Reactions({ reactions }: { reactions?: Reaction[] | null }) {
  const { reactionInit } = useMessageContext();
  // With no reactions the whole row is left out, including the chip that adds one. Below, the
  // emoji serves as key, so each may occur once in the list.
  if (!Array.isArray(reactions) || reactions.length === 0) return null;
  return (
    <View style={styles.row}>
      {reactions.map((reaction) => (
        <ReactionChip key={reaction.emoji} reaction={reaction} />
      ))}
      {reactionInit && <AddReaction onPress={reactionInit} />}
    </View>
  );
});

function ReactionChip({ reaction: { emoji, usernames } }: { reaction: Reaction }) {
  const { bubble, borderColor, bodyText, tintColor } = useColors();
  // Both handlers are optional. The long-press handler is given to the touchable and to
  // contextMenuProps alike, and without it neither is set.
  const { user, onReactionPress, onReactionLongPress } = useMessageContext();
  // Without a username nothing counts as the user's own. The result sets the border colour and
  // also the selected state, so that screen readers learn of it too.
  const isMine = Boolean(user.username && usernames.includes(user.username));
  return (
    <MessagePartTouchable
      onPress={onReactionPress && (() => onReactionPress(emoji))}
      {...(onReactionLongPress && {
        onLongPress: onReactionLongPress,
        ...contextMenuProps(onReactionLongPress, i18n.t('Reactions')),
      })}
      hitSlop={HIT_SLOP}
      accessibilityState={{ selected: isMine }}
      style={[styles.chip, { backgroundColor: bubble, borderColor: isMine ? tintColor : borderColor }]}
      testID={`message-reaction-${emoji}`}
    >
      <Emoji name={emoji} size={19} style={[styles.emoji, { color: bodyText }]} />
      <Text style={[sharedStyles.textSemibold, styles.count, { color: tintColor }]}>{usernames.length}</Text>
    </MessagePartTouchable>
  );
}

/**
 * Rendered only where the context has reactionInit, so the handler is required here. It has no
 * visible text, hence the accessibility label.
 */
function AddReaction({ onPress }: { onPress: () => void }) {
  const { bubble, borderColor, tintColor } = useColors();
  return (
    <MessagePartTouchable
      onPress={onPress}
      hitSlop={HIT_SLOP}
      accessibilityLabel={i18n.t('Add_Reaction')}
      style={[styles.chip, { backgroundColor: bubble, borderColor }]}
      testID="message-add-reaction"
    >
      <CustomIcon name="reaction-add" size={21} color={tintColor} />
    </MessagePartTouchable>
  );
}

/** Makes a chip as large as a finger. */
const HIT_SLOP = { top: 8, bottom: 8, left: 4, right: 4 };

/**
 * Chips are 8 apart and HIT_SLOP reaches 4 to either side, so the areas of neighbours in a row
 * meet without overlapping. In height, 28 with 8 above and below makes 44.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 4 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    height: 28,
    minWidth: 46.3,
    paddingStart: 7,
    paddingEnd: 8.5,
    borderWidth: 1,
    borderRadius: 2,
  },
  emoji: { fontSize: 13 },
  count: { fontSize: 14 },
});
