import type { ParamListBase } from '@react-navigation/native';
import {
  createStackNavigator,
  type StackNavigationOptions,
  type StackScreenProps,
} from '@react-navigation/stack';
import { type ComponentType, memo } from 'react';

import i18n, { useLanguage } from '@/i18n';
import { useHeldLayout } from '@/lib/heldLayout';
import * as HeaderButton from '@/ui/HeaderButton';
import { lazyPart } from '@/ui/lazyPart';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

import { OnlyInFront } from './OnlyInFront';
import { type Layout, type Place, type Route, routes } from './routes';
import { useStackOptions } from './screenOptions';

const allRoutes: Record<string, Route> = routes;

const table = Object.entries(allRoutes).map(([name, { screen, load, title, options, getId, places }]) => {
  const titled = (props: object): StackNavigationOptions => ({
    ...(title && { title: i18n.t(title) }),
    ...(typeof options === 'function' ? options(props) : options),
  });
  const component = (
    screen ? screen() : lazyPart(load as () => Promise<ComponentType>, ThemedSafeAreaView)
  ) as ComponentType;
  return { name, places, screen: { component, options: titled, getId } };
});

/** The screens that stand in a navigator, ready to be drawn in it. */
export const screensIn = (place: Place, layout: Layout) =>
  table.filter(({ places }) => places[layout]?.includes(place));

/** Where each screen opens from elsewhere. */
export const homesIn = (layout: Layout): Partial<Record<string, string>> =>
  Object.fromEntries(table.map(({ name, places }) => [name, places[layout]?.[0]]));

/** Fetches the code of all screens, so that each opens at once, also without a network. */
export async function preloadScreens() {
  try {
    for (const { screen } of table) await (screen.component as { preload?: () => Promise<void> }).preload?.();
  } catch {
    // Whichever screen is opened tries again.
  }
}

const closeButton = ({ navigation, route }: StackScreenProps<ParamListBase>): StackNavigationOptions => ({
  headerLeft: () => (
    <HeaderButton.CloseModal
      navigation={navigation}
      testID={allRoutes[route.name]?.closeID ?? 'modal-close'}
    />
  ),
});

function HeldLayout() {
  useHeldLayout();
  return null;
}

type StackSettings = {
  animation: StackNavigationOptions;
  /** Navigators within, ahead of the screens, which open over them; they draw headers of their own. */
  navigators?: Record<string, ComponentType<any>>;
  /** It lies over other screens: whichever of its own is the first has no way back, but one out. */
  isSheet?: boolean;
  isTab?: boolean;
};

/** The stack of these screens in the colours of the current theme. */
export function createScreenStack(
  place: Place,
  layout: Layout,
  { animation, navigators = {}, isSheet, isTab }: StackSettings,
) {
  const Stack = createStackNavigator();
  const screens = screensIn(place, layout);
  return memo(function ScreenStack() {
    const options = useStackOptions(animation);
    const language = useLanguage();
    return (
      // In a new language every screen draws anew where it stands.
      <Stack.Navigator
        key={language}
        screenLayout={({ children, route, options: { title } }) => (
          <OnlyInFront hasHeader label={title}>
            {children}
            {allRoutes[route.name]?.holdsLayout && <HeldLayout />}
          </OnlyInFront>
        )}
        screenOptions={(props) => {
          if (props.navigation.getState().routes[0]?.key !== props.route.key) return options;
          return {
            ...options,
            ...(isSheet && closeButton(props)),
            ...(isTab && { headerTitleStyle: [options.headerTitleStyle, sharedStyles.tabTitle] }),
          };
        }}
      >
        {Object.entries(navigators).map(([name, component]) => (
          <Stack.Screen key={name} name={name} component={component} options={{ headerShown: false }} />
        ))}
        {screens.map(({ name, screen }) => (
          <Stack.Screen key={name} name={name} {...screen} />
        ))}
      </Stack.Navigator>
    );
  });
}
