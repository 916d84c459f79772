/*
 * Draws a row of equally wide emoji tabs, each with a thin line at its foot that takes the tint
 * colour on the active tab. It holds no page state: the parent passes activeTab, and a press only
 * reports the tab's index through goToPage.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';

import { useColors } from '@/theme';
import { Touchable } from '@/ui/Touchable';

type Props = {
  /**
   * A label is also the React key and the end of the testID, so no two may be alike.
   */
  tabs: string[];
  activeTab: number;
  goToPage: (index: number) => void;
  /**
   * Applied last, so it can override the font size and the text colour.
   */
  tabEmojiStyle?: StyleProp<TextStyle>;
};

export const EmojiTabBar = memo(function EmojiTabBar({ tabs, activeTab, goToPage, tabEmojiStyle }: Props) {
  const { tintColor, bodyText, separatorColor } = useColors();
  return (
    <View role="tablist" style={styles.row}>
      {tabs.map((label, index) => (
        <Touchable
          key={label}
          role="tab"
          accessibilityState={{ selected: index === activeTab }}
          onPress={() => goToPage(index)}
          pressedStyle={styles.pressed}
          style={styles.tab}
          testID={`reaction-picker-${label}`}
        >
          <Text allowFontScaling={false} style={[styles.label, { color: bodyText }, tabEmojiStyle]}>
            {label}
          </Text>
          <View
            style={[styles.line, { backgroundColor: index === activeTab ? tintColor : separatorColor }]}
          />
        </Touchable>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: 45 },
  tab: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
  label: { fontSize: 20 },
  line: { position: 'absolute', bottom: 0, start: 0, end: 0, height: 2 },
  pressed: { opacity: 0.7 },
});
