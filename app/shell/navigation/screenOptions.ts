/*
 * Gathers the looks of the stacks: header, colours and the ways in which a screen comes in.
 * `useStackOptions` joins the fixed defaults, the header of the current theme and one of the
 * animations into the options of a stack, and `navigationTheme` gives the library its matching
 * colours.
 */
import { DarkTheme, DefaultTheme, type Theme } from '@react-navigation/native';
import { CardStyleInterpolators, type StackNavigationOptions } from '@react-navigation/stack';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { themes, type ThemeName, useTheme } from '@/theme';
import { headerHeight } from '@/ui/headerMetrics';
import { sharedStyles } from '@/ui/sharedStyles';

/**
 * On iOS the spread at the end adds nothing, as spreading `false` has no effect.
 */
export const defaultHeader: StackNavigationOptions = {
  headerBackButtonDisplayMode: 'minimal',
  cardOverlayEnabled: true,
  cardStyle: { backgroundColor: 'transparent', flex: 1 },
  // A long title ends before the words of a button. Beside iOS's centred titles both sides have to stay alike.
  ...(!device.isIOS && {
    headerTitleContainerStyle: { flexShrink: 1 },
    headerRightContainerStyle: { flexBasis: 'auto' },
  }),
};

/**
 * `elevation` on Android and `shadowOpacity` on iOS take away the header's own shadow, so that the
 * thin line alone parts it from the content.
 */
export const borderBottom = (theme: ThemeName) => ({
  borderBottomWidth: StyleSheet.hairlineWidth,
  borderBottomColor: themes[theme].headerBorder,
  elevation: 0,
  shadowOpacity: 0,
});

export const themedHeader = (theme: ThemeName): StackNavigationOptions => ({
  headerStyle: { ...borderBottom(theme), backgroundColor: themes[theme].headerBackground },
  headerTintColor: themes[theme].headerTintColor,
  headerTitleStyle: { ...sharedStyles.textMedium, color: themes[theme].headerTitleColor },
});

/** What the screens of a stack share. Their headers are as high as the ones that screens draw themselves. */
export function useStackOptions(animation: StackNavigationOptions): StackNavigationOptions {
  const { theme } = useTheme();
  const { top } = useSafeAreaInsets();
  // `headerStyle` is taken out so that the height can be added to it; spread with the rest, it
  // would be replaced as a whole. The animation comes last and wins over the defaults, which is
  // how `FadeFromCenterModal` turns the card overlay off.
  const { headerStyle, ...header } = themedHeader(theme);
  return {
    ...defaultHeader,
    ...header,
    headerBackAccessibilityLabel: i18n.t('Back'),
    headerStyle: [headerStyle, { height: headerHeight + top }],
    ...animation,
  };
}

export function navigationTheme(theme: ThemeName): Theme {
  // Any theme other than 'light' builds on the dark one, so a further light theme would need a
  // case here.
  const base = theme === 'light' ? DefaultTheme : DarkTheme;
  const { backgroundColor, borderColor } = themes[theme];
  return { ...base, colors: { ...base.colors, background: backgroundColor, border: borderColor } };
}

/**
 * `as const` keeps 'timing' a literal, which the type of `transitionSpec` asks for.
 */
const timing = (duration: number) => ({ animation: 'timing', config: { duration } }) as const;
/**
 * Milliseconds: 220 to open and 180 to close, the same for all three animations.
 */
const quick = { open: timing(220), close: timing(180) };

export const StackAnimation: StackNavigationOptions = {
  gestureDirection: 'horizontal',
  cardStyleInterpolator: CardStyleInterpolators.forHorizontalIOS,
  transitionSpec: quick,
};

export const ModalAnimation: StackNavigationOptions = {
  gestureDirection: 'vertical',
  cardStyleInterpolator: CardStyleInterpolators.forVerticalIOS,
  transitionSpec: quick,
};

export const FadeFromCenterModal: StackNavigationOptions = {
  gestureDirection: 'vertical',
  // What lies behind is dimmed by the sheet's own backdrop.
  cardOverlayEnabled: false,
  // `progress` goes from 0 to 1 on opening and back on closing. Halfway, the card has an opacity
  // of 0.5 and a scale of 0.975.
  cardStyleInterpolator: ({ current }) => ({
    cardStyle: {
      opacity: current.progress,
      transform: [{ scale: current.progress.interpolate({ inputRange: [0, 1], outputRange: [0.95, 1] }) }],
    },
  }),
  transitionSpec: quick,
};
