/*
 * Writes a system message as one italic line, which for some types begins with the author's name.
 * The name can be pressed like the author's picture.
 */
import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { getInfoMessage, SYSTEM_MESSAGE_TYPES_WITH_AUTHOR_NAME } from '../systemMessages';
import type { RowFacts } from './types';
import { useAuthorPress } from './useAuthorPress';

/** What the server says of the room. */
export function InfoLine({ facts }: { facts: RowFacts }) {
  const { message, author, text } = facts;
  const { bubbleAuxiliary, titleText } = useColors();
  const onPress = useAuthorPress(facts);
  const { t, role } = message;
  const info = getInfoMessage({ type: t, role, msg: text, author });
  // Such a text goes on from the name.
  const name = SYSTEM_MESSAGE_TYPES_WITH_AUTHOR_NAME.includes(t ?? '') && (author?.name || author?.username);
  // The name is a text within the text, so both wrap as one sentence; the space after it parts
  // them.
  return (
    <Text style={[sharedStyles.textRegular, styles.info, { color: bubbleAuxiliary }]}>
      {name ? (
        <Text onPress={onPress} style={[sharedStyles.textMedium, styles.name, { color: titleText }]}>
          {`${name} `}
        </Text>
      ) : null}
      {info}
    </Text>
  );
}

/**
 * A nested text inherits the italics, so the name has to undo them.
 */
const styles = StyleSheet.create({
  info: { fontSize: 12, lineHeight: 18, fontStyle: 'italic' },
  name: { fontStyle: 'normal' },
});
