import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';

import { device } from '@/platform/device';
import { useColors } from '@/theme';

import { CustomIcon, type GlyphName } from '../CustomIcon';
import { sharedStyles } from '../sharedStyles';
import { Touchable } from '../Touchable';

export const BUTTON_HIT_SLOP = { top: 5, right: 5, bottom: 5, left: 5 };

export type HeaderButtonItemProps = {
  onPress: () => void;
  iconName?: GlyphName;
  /** Shown when there is no `iconName`, or before a custom icon. */
  title?: string;
  createIcon?: () => ReactNode;
  badge?: () => ReactNode;
  /** Laid over the style of the title or the glyph. */
  buttonStyle?: StyleProp<TextStyle>;
  /** What a screen reader says for a glyph. */
  accessibilityLabel?: string;
  testID?: string;
};

export function HeaderButtonItem({
  onPress,
  iconName,
  title,
  createIcon,
  badge,
  buttonStyle,
  accessibilityLabel = title,
  testID,
}: HeaderButtonItemProps) {
  const { headerTintColor } = useColors();
  return (
    <Touchable
      onPress={onPress}
      hitSlop={BUTTON_HIT_SLOP}
      accessibilityLabel={accessibilityLabel}
      testID={testID}
      style={styles.button}
    >
      <View style={styles.content}>
        {createIcon || !iconName ? (
          <Text style={[sharedStyles.textRegular, styles.title, { color: headerTintColor }, buttonStyle]}>
            {title}
          </Text>
        ) : (
          <CustomIcon name={iconName} size={24} color={headerTintColor} style={buttonStyle} />
        )}
        {createIcon?.()}
        {badge?.()}
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  // A browser knows no hit slop, so the button itself is as large as a finger.
  button: { minWidth: 44, height: 44, paddingHorizontal: 6, alignItems: 'center', justifyContent: 'center' },
  content: { flexDirection: 'row', alignItems: 'center' },
  title: { fontSize: device.isAndroid ? 14 : 17 },
});
