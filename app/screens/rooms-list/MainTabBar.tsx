/*
 * Draws the bottom tabs from the navigator's state and the options that each route declares. A
 * press is first emitted as an event that listeners can prevent, and only then dispatched as
 * navigation to this navigator. The bar gives way as soon as the focused tab has gone beyond its
 * first screen.
 */
import type { BottomTabBarProps, BottomTabNavigationOptions } from '@react-navigation/bottom-tabs';
import { CommonActions } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { barColors } from '@/screens/shared/barColors';
import { CustomIcon, type GlyphName } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { UnreadNumberBadge } from './UnreadNumberBadge';

/** What each tab declares beside the navigator's own options. */
export type MainTabOptions = BottomTabNavigationOptions & {
  /** The glyph of the focused tab; the others have the same as an outline. */
  iconName?: string;
};

/**
 * The cast holds only because hasIcon has just confirmed the name. An unknown name gives
 * undefined, and the tab then shows its label alone.
 */
const toGlyph = (name: string) => (CustomIcon.hasIcon(name) ? (name as GlyphName) : undefined);

/** The tabs at the bottom, up while the focused one shows its first screen. */
export function MainTabBar({ state, descriptors, navigation, insets }: BottomTabBarProps) {
  // A nested state is absent until that tab's own navigator has set one up, which counts like
  // index 0: the bar stays. At index 1 or above it is gone.
  if (state.routes[state.index]?.state?.index) return null;

  return (
    <View style={[styles.bar, { paddingBottom: insets.bottom }]}>
      {state.routes.map((route, index) => {
        const options: MainTabOptions = descriptors[route.key]?.options ?? {};
        const { tabBarLabel, title = route.name, iconName = '' } = options;
        // The navigator also accepts a function as tabBarLabel. That can't be drawn as text here,
        // so the title is used, or the route's name if there is none.
        const label = typeof tabBarLabel === 'string' ? tabBarLabel : title;
        const isFocused = index === state.index;
        const color = isFocused ? barColors.focused : barColors.others;
        const icon = toGlyph(isFocused ? iconName : `${iconName}-outline`);

        const onPress = () => {
          // Emitted for the focused tab too, so that its screens can react to a repeated press,
          // though no navigation follows.
          const event = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
          if (isFocused || event.defaultPrevented) return;
          // The target makes this navigator handle the action, and merge keeps the params that the
          // route already has.
          navigation.dispatch({
            ...CommonActions.navigate(route.name, undefined, { merge: true }),
            target: state.key,
          });
        };
        return (
          <Touchable
            key={route.key}
            accessibilityLabel={options.tabBarAccessibilityLabel}
            aria-current={isFocused ? 'page' : undefined}
            testID={options.tabBarButtonTestID}
            onPress={onPress}
            style={styles.cell}
          >
            {icon ? <CustomIcon name={icon} size={24} color={color} /> : null}
            <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.label, { color }]}>
              {label}
            </Text>
            {index === 0 ? <UnreadNumberBadge type="all" styleObj={styles.badge} /> : null}
          </Touchable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    backgroundColor: barColors.background,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: barColors.line,
  },
  cell: { flex: 1, height: 60, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
  label: { fontSize: 10, marginTop: 2 },
  // Beside the glyph, however wide the cell is.
  badge: { top: 5, start: '50%', end: 'auto', marginStart: 13 },
});
