import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { useTheme } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { countUnread, getUnreadStyle, type Unread } from './unreadColors';

type Props = Unread & { /** For tabs and buttons. */ small?: boolean; style?: StyleProp<ViewStyle> };

/** How much is unread. */
export const UnreadCountBadge = memo(function UnreadCountBadge({ small = false, style, ...room }: Props) {
  const { theme } = useTheme();
  const { backgroundColor, color } = getUnreadStyle({ ...room, theme });
  if (!backgroundColor) return null;

  const count = countUnread(room);
  const most = small ? 99 : 999;
  const text = count > most ? `+${most}` : String(count);
  const size = small ? [styles.small, { minWidth: 11 + 5 * text.length }] : styles.normal;
  return (
    <View style={[styles.badge, size, { backgroundColor }, style]}>
      <Text
        numberOfLines={1}
        // The pill keeps its size.
        maxFontSizeMultiplier={1.3}
        style={[sharedStyles.textSemibold, small ? styles.smallText : styles.text, { color }]}
      >
        {text}
      </Text>
    </View>
  );
});

const styles = StyleSheet.create({
  badge: { alignItems: 'center', justifyContent: 'center' },
  normal: { height: 21, minWidth: 21, paddingHorizontal: 5, borderRadius: 10.5, marginStart: 10 },
  small: { height: 17, borderRadius: 8.5 },
  text: { fontSize: 10 },
  smallText: { fontSize: 8 },
});
