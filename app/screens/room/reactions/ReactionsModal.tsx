/*
 * Lists a message's reactions in a dialog, one row for each emoji with its count and the names of
 * those who chose it. The bar at the top, the dialog itself and a swipe all end in the same
 * onClose, and the caller decides what is shown after that. The rows get their names from
 * nameReactors, which needs the user's own username from the store.
 */
import { useMemo } from 'react';
import { PanResponder, ScrollView, StyleSheet, Text, View } from 'react-native';

import type { Reaction } from '@/database';
import i18n from '@/i18n';
import { Emoji } from '@/screens/message/emoji/Emoji';
import type { RowMessage } from '@/screens/message/MessageContext';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Dialog } from '@/ui/Dialog';
import { growWithText } from '@/ui/growWithText';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';
import { useFreshPresses } from '@/ui/useFreshPresses';

import { nameReactors } from './nameReactors';

/** A finger that moves less presses. */
const SWIPE_FROM = 20;

type Props = { message: RowMessage; onClose: () => void };

/** Who reacted to a message, and with what, as it was when this opened. A swipe in any direction closes it. */
export function ReactionsModal({ message, onClose }: Props) {
  const { buttonText } = useColors();
  useFreshPresses();
  // A responder keeps the state of the gesture under way, so it is made anew only when onClose
  // changes, not on each render.
  const swipe = useMemo(
    () =>
      PanResponder.create({
        // Claims the touch on movement, not at its start, so that a plain tap still reaches the
        // close bar. The distance is measured diagonally: 15 across and 15 down make about 21.2
        // and count as a swipe, while 14 and 14 make about 19.8 and don't. Closing waits until the
        // finger is lifted.
        onMoveShouldSetPanResponder: (_, { dx, dy }) => Math.hypot(dx, dy) > SWIPE_FROM,
        onPanResponderRelease: onClose,
      }),
    [onClose],
  );
  // A message without reactions shows the bar over an empty list.
  return (
    <Dialog
      label={i18n.t('Reactions')}
      onClose={onClose}
      backdropOpacity={0.8}
      panHandlers={swipe.panHandlers}
      style={styles.frame}
      testID="reactions-modal"
    >
      <Touchable onPress={onClose} accessibilityLabel={i18n.t('Close')} style={styles.bar}>
        <CustomIcon name="close" size={20} color={buttonText} />
        <Text style={[sharedStyles.textMedium, styles.title, { color: buttonText }]}>
          {i18n.t('Reactions')}
        </Text>
      </Touchable>
      <ScrollView>
        {message.reactions?.map((reaction) => (
          <ReactionsModalItem key={reaction.emoji} reaction={reaction} />
        ))}
      </ScrollView>
    </Dialog>
  );
}

/**
 * The count covers everybody, whereas the names may be cut short: five users give a count of 5,
 * three names and a remainder of 2.
 */
function ReactionsModalItem({ reaction: { emoji, usernames } }: { reaction: Reaction }) {
  const { buttonText } = useColors();
  const username = useAppSelector((state) => getUserSelector(state).username);
  // One person has a text of their own, as the other text takes the number as a parameter.
  const count = usernames.length;
  return (
    <View style={styles.item}>
      <View style={styles.emoji}>
        <Emoji name={emoji} size={20} style={[styles.character, { color: buttonText }]} />
      </View>
      <View style={styles.people}>
        <Text style={[sharedStyles.textRegular, styles.count, { color: buttonText }]}>
          {count === 1 ? i18n.t('1_person_reacted') : i18n.t('N_people_reacted', { n: count })}
        </Text>
        <Text style={[sharedStyles.textMedium, styles.names, { color: buttonText }]}>
          {nameReactors(usernames, username)}
        </Text>
      </View>
    </View>
  );
}

/**
 * Rows have a least height instead of a fixed one, so they grow when names wrap.
 */
const styles = StyleSheet.create({
  frame: { maxWidth: 480, borderWidth: 0, backgroundColor: 'transparent' },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 44,
    paddingHorizontal: 15,
    outlineOffset: -3,
  },
  // Leaves as much room after it as the mark takes before it.
  title: { flex: 1, fontSize: 16, textAlign: 'center', marginEnd: 20 },
  item: { flexDirection: 'row', alignItems: 'center', minHeight: 50, paddingVertical: 4 },
  emoji: { width: growWithText(50), alignItems: 'center', justifyContent: 'center' },
  character: { fontSize: 20 },
  people: { flex: 1, gap: 2, paddingEnd: 16 },
  count: { fontSize: 13, opacity: 0.75 },
  names: { fontSize: 14 },
});
