import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { useMessageContext } from '../MessageContext';
import type { RowFacts } from './types';

/** Who wrote the message, under the name that the sender chose for it. */
export function AuthorLine({ facts: { message } }: { facts: RowFacts }) {
  const { auxiliaryText, titleText } = useColors();
  const { navToRoomInfo } = useMessageContext();
  const { u, alias } = message;
  if (!u) return null;
  const name = u.name || u.username;
  return (
    <Text
      numberOfLines={1}
      onPress={navToRoomInfo && (() => navToRoomInfo({ t: 'd', rid: u._id }))}
      style={[sharedStyles.textMedium, styles.name, { color: titleText }]}
    >
      {alias || name}
      {alias ? <Text style={{ color: auxiliaryText }}>{` @${name}`}</Text> : null}
    </Text>
  );
}

const styles = StyleSheet.create({
  // So high a line needs no further distance from what is below it.
  name: { fontSize: 12, lineHeight: 22, marginBottom: -4 },
});
