/*
 * Draws one suggestion as a row: a sign at the start, which depends on its kind, and its label
 * behind. Both switch on `kind`, which also tells TypeScript which other fields are there. The row
 * keeps no state; a press hands the suggestion back to `choose`. Height and label are shared with
 * the list, which scrolls by the one and announces the other.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { Emoji } from '@/screens/message/emoji/Emoji';
import { Avatar } from '@/screens/shared/Avatar';
import { useColors } from '@/theme';
import { growWithText } from '@/ui/growWithText';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import type { Suggestion } from './lookUp';

/**
 * The list multiplies this by an index to find a row, so rows must not grow beyond it. That is why
 * the label is held to one line.
 */
export const ROW_HEIGHT = growWithText(50);

type Props = { suggestion: Suggestion; isActive: boolean; choose: (suggestion: Suggestion) => void };

export function SuggestionRow({ suggestion, isActive, choose }: Props) {
  const { separatorColor, auxiliaryBackground, highlightedBackground, titleText } = useColors();
  const backgroundColor = isActive ? highlightedBackground : auxiliaryBackground;
  // An emoji is named in the test ID by `name`, as its `chosen` ends with a colon.
  return (
    <Touchable
      role="menuitem"
      // The field keeps the focus, and with it the keys that choose.
      tabIndex={-1}
      aria-current={isActive ? 'true' : undefined}
      onPress={() => choose(suggestion)}
      style={[styles.row, { borderColor: separatorColor, backgroundColor }]}
      testID={`mention-item-${suggestion.kind === 'emoji' ? suggestion.name : suggestion.chosen}`}
    >
      <Sign suggestion={suggestion} />
      <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.label, { color: titleText }]}>
        {labelOf(suggestion)}
      </Text>
    </Touchable>
  );
}

/**
 * What is shown and what is read aloud come from here, so they can't drift apart. A place shows
 * its label, which may differ from the name that gets written.
 */
export function labelOf(suggestion: Suggestion) {
  switch (suggestion.kind) {
    case 'all':
      return i18n.t('Notify_all_in_this_room');
    case 'place':
      return suggestion.label;
    case 'emoji':
      return `:${suggestion.name}:`;
    case 'command':
      return suggestion.chosen;
  }
}

/**
 * Each kind fills a column of the same width, so that the labels below each other begin at one
 * line.
 */
function Sign({ suggestion }: { suggestion: Suggestion }) {
  const { titleText, tintColor, borderColor } = useColors();
  switch (suggestion.kind) {
    case 'all':
      return (
        <Text style={[sharedStyles.textBold, styles.all, { color: titleText }]}>@{suggestion.chosen}</Text>
      );
    case 'place': {
      // With `d` as its type the avatar gets no `rid`, and has the chosen name to go by. Other
      // types pass both.
      const { t, rid, avatarETag } = suggestion.room;
      return (
        <Avatar
          text={suggestion.chosen}
          type={t}
          rid={t === 'd' ? undefined : rid}
          avatarETag={avatarETag}
          size={30}
          style={styles.avatar}
        />
      );
    }
    // The view around it fixes the width, since emojis may be drawn in different widths.
    case 'emoji':
      return (
        <View style={styles.emoji}>
          <Emoji name={suggestion.name} size={30} style={[styles.character, { color: titleText }]} />
        </View>
      );
    case 'command':
      return (
        <View style={[styles.avatar, styles.slash, { backgroundColor: borderColor }]}>
          <Text style={[sharedStyles.textMedium, { color: tintColor }]}>/</Text>
        </View>
      );
  }
}

/**
 * The signs agree on 46: an avatar or slash is 30 wide with margins of 8 on both sides, and the
 * other two name 46 themselves. Change one and the others have to follow. For `all` it is a
 * minimum, as its text may need more. The outline is drawn 2 inside the row, where the edge of the
 * scrolling list can't cut it off.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    outlineOffset: -2,
  },
  label: { flex: 1, fontSize: 14, marginEnd: 12 },
  all: { minWidth: 46, paddingHorizontal: 4, fontSize: 14, textAlign: 'center' },
  avatar: { margin: 8 },
  emoji: { width: 46, alignItems: 'center' },
  character: { fontSize: device.isIOS ? 30 : 25, lineHeight: 36 },
  slash: { width: 30, height: 30, borderRadius: 4, alignItems: 'center', justifyContent: 'center' },
});
