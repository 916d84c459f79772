/*
 * Draws a large chat icon in the middle of the area. With a room open, a text below it says that
 * there are no messages yet; otherwise the icon stands alone in another colour.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

/** Fills the place of messages where there are none, or no room is open. */
export function EmptyRoom({ isOpen = true }: { isOpen?: boolean }) {
  const { auxiliaryText, dateChip } = useColors();
  return (
    <View style={styles.area} testID="room-view-empty">
      <CustomIcon name="chatbubble-ellipses-outline" size={72} color={isOpen ? auxiliaryText : dateChip} />
      {isOpen && (
        <Text style={[sharedStyles.textRegular, styles.text, { color: auxiliaryText }]}>
          {i18n.t('No_messages_yet')}
        </Text>
      )}
    </View>
  );
}

/**
 * Positioned absolutely, it fills its parent without taking space from its siblings.
 */
const styles = StyleSheet.create({
  area: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: 12 },
  text: { fontSize: 16 },
});
