import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { type ComponentType, memo } from 'react';

import { useLanguage } from '@/i18n';

import { useStackOptions } from './screenOptions';

// Each screen types the params of its own route.
type Screen = {
  component: ComponentType<any>;
  options?: StackNavigationOptions | ((props: any) => StackNavigationOptions);
  /** Where each subject has a screen of its own. */
  getId?: (props: any) => string | undefined;
};

/** The screens of a stack by the names they are reached by; the first one is where it opens. */
export type ScreenTable = Record<string, Screen>;

/** A stack of these screens in the colours of the current theme. */
export function createScreenStack(screens: ScreenTable, animation: StackNavigationOptions) {
  const Stack = createStackNavigator();
  return memo(function ScreenStack() {
    const options = useStackOptions(animation);
    const language = useLanguage();
    return (
      // In a new language every screen draws anew where it stands.
      <Stack.Navigator key={language} screenOptions={options}>
        {Object.entries(screens).map(([name, screen]) => (
          <Stack.Screen key={name} name={name} {...screen} />
        ))}
      </Stack.Navigator>
    );
  });
}
