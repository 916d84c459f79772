/*
 * Draws a row of equally wide tabs with dividers between them and marks the selected one by colour
 * and for screen readers. It keeps no state: a press only reports the tab's index through
 * `onSelect`, and the mark moves once the parent passes that index back as `selected`.
 */
import { Fragment, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { barColors } from './barColors';

type Props = {
  /**
   * Labels serve as React keys, so they must differ within one bar. A `badge` of null still counts
   * as given and moves the label down; only leaving it undefined keeps the label centred.
   */
  tabs: readonly { label: string; icon: GlyphName; badge?: ReactNode }[];
  /**
   * An index into `tabs`, from 0. One outside the range leaves no tab marked.
   */
  selected: number;
  onSelect: (index: number) => void;
};

/** Chooses which of a screen's lists is shown. */
export function TopTabs({ tabs, selected, onSelect }: Props) {
  const { tintColor, controlText } = useColors();
  return (
    <View style={styles.bar} accessibilityRole="tablist">
      {tabs.map(({ label, icon, badge }, index) => {
        const isSelected = index === selected;
        const color = isSelected ? tintColor : controlText;
        // The divider belongs to the tab after it, and the first has none: three tabs get two
        // dividers. The fragment keeps both as direct children of the bar, so that `flex: 1`
        // shares out its width among the tabs.
        return (
          <Fragment key={label}>
            {index > 0 ? <View style={styles.divider} /> : null}
            <Touchable
              accessibilityRole="tab"
              accessibilityState={{ selected: isSelected }}
              onPress={() => onSelect(index)}
              style={[styles.tab, badge !== undefined && styles.badged]}
              pressedStyle={null}
            >
              <CustomIcon name={icon} size={14} color={color} style={styles.icon} />
              <Text
                numberOfLines={1}
                // With more, four names would not fit side by side.
                maxFontSizeMultiplier={1.3}
                style={[sharedStyles.textRegular, styles.label, { color }]}
              >
                {label}
              </Text>
              {badge}
            </Touchable>
          </Fragment>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: barColors.line,
  },
  divider: { width: 1, height: 25, backgroundColor: barColors.line },
  tab: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    // The neighbours would hide a focus ring drawn outside.
    outlineOffset: -2,
  },
  // Keeps the label clear of the badge.
  badged: { paddingTop: 6 },
  icon: { marginEnd: 2 },
  label: { fontSize: 12 },
});
