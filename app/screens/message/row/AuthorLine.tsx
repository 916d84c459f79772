import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { findAuthor } from '../findAuthor';
import type { RowFacts } from './types';
import { useAuthorPress } from './useAuthorPress';

/**
 * Who wrote the message, under the name that the sender chose for it. Screen readers have heard it from the message, and find
 * the way to its author at the picture.
 */
export function AuthorLine({ facts }: { facts: RowFacts }) {
  const { message, author } = facts;
  const { bubbleAuxiliary, titleText } = useColors();
  const onPress = useAuthorPress(facts);
  if (!author) return null;
  const { alias, name } = findAuthor({ u: author, alias: message.alias });
  const text = { 'aria-hidden': true, numberOfLines: 1, onPress };
  const style = [sharedStyles.textMedium, styles.name, { color: titleText }];
  if (!alias) {
    return (
      <Text {...text} style={[style, styles.line]}>
        {name}
      </Text>
    );
  }
  return (
    <View style={[styles.both, styles.line]}>
      <Text {...text} style={[style, styles.alias]}>
        {alias}
      </Text>
      <Text {...text} style={[style, styles.own, { color: bubbleAuxiliary }]}>
        {`@${name}`}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  name: { fontSize: 12, lineHeight: 22 },
  // So high a line needs no further distance from what is below it.
  line: { marginBottom: -4 },
  both: { maxWidth: '100%', flexDirection: 'row', gap: 4 },
  alias: { flexShrink: 1 },
  // However long the other one is, this one shows.
  own: { flexShrink: 0, maxWidth: 180 },
});
