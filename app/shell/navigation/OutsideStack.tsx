import { createStackNavigator } from '@react-navigation/stack';

import { LegalView, legalOptions } from '@/screens/auth/LegalView';
import { OnboardingView } from '@/screens/auth/OnboardingView';
import { useAppSelector } from '@/shell/store';
import { ROOT_OUTSIDE } from '@/shell/store/actions/app';
import { useTheme } from '@/shell/theme';

import { defaultHeader, StackAnimation, themedHeader } from './screenOptions';

const Stack = createStackNavigator();

/** The screens of a logged-out user. */
export function OutsideStack() {
  const { theme } = useTheme();
  const root = useAppSelector((state) => state.app.root);

  return (
    <Stack.Navigator screenOptions={{ ...defaultHeader, ...themedHeader(theme), ...StackAnimation }}>
      {root === ROOT_OUTSIDE ? (
        <Stack.Screen name="OnboardingView" component={OnboardingView} options={{ headerShown: false }} />
      ) : null}
      <Stack.Screen name="LegalView" component={LegalView} options={legalOptions} />
    </Stack.Navigator>
  );
}
