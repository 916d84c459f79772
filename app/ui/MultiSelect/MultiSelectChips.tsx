/*
 * Draws the chosen options as chips that wrap onto further lines, each pressed as a whole. A press
 * hands the item to `onSelect`, and what happens to the choice is up to the owner, which passes
 * new `items`; nothing is kept here.
 */
import { Image } from 'expo-image';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';

import { CustomIcon, type GlyphName } from '../CustomIcon';
import { sharedStyles } from '../sharedStyles';
import { Touchable } from '../Touchable';
import type { Choice } from './types';

type Props = {
  items: Choice[];
  onSelect: (item: Choice) => void;
  /** What a press does with a chip: by default it takes it away. */
  icon?: GlyphName;
  /** Laid over each chip. */
  style?: StyleProp<ViewStyle>;
};

/**
 * An item with both its own drawing and an `imageUrl` shows both, sized 20 to fit the chip's
 * height of 28. `style` comes after the chip's own, so it can override the background too.
 */
export function MultiSelectChips({ items, onSelect, icon = 'close', style }: Props) {
  const { chatComponentBackground, titleText, controlText } = useColors();
  return (
    <View style={styles.chips}>
      {items.map((item) => (
        <Touchable
          key={String(item.value)}
          onPress={() => onSelect(item)}
          hitSlop={8}
          accessibilityLabel={item.label}
          style={[styles.chip, { backgroundColor: chatComponentBackground }, style]}
          testID={`multi-select-chip-${item.label.toLowerCase()}`}
        >
          {item.renderImage?.(20)}
          {item.imageUrl ? <Image source={item.imageUrl} accessibilityLabel="" style={styles.image} /> : null}
          <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.label, { color: titleText }]}>
            {item.label}
          </Text>
          <CustomIcon name={icon} size={16} color={controlText} />
        </Touchable>
      ))}
    </View>
  );
}

/**
 * A chip is 28 high and `hitSlop` adds 8 above and below, so a press counts over 44 points.
 */
const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    maxWidth: '100%',
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 8,
    borderRadius: 4,
  },
  image: { width: 20, height: 20, borderRadius: 2 },
  label: { flexShrink: 1, fontSize: 14 },
});
