import { createStackNavigator } from '@react-navigation/stack';

import { useAppSelector } from '@/store';
import { ROOT_OUTSIDE } from '@/store/actions/app';

import { StackAnimation, useStackOptions } from './screenOptions';
import { screensIn } from './screenStack';

const Stack = createStackNavigator();
const screens = screensIn('OutsideStack', 'phone');

/** The screens of a logged-out user. Whoever enters another server is past the welcome. */
export function OutsideStack() {
  const options = useStackOptions(StackAnimation);
  const root = useAppSelector((state) => state.app.root);
  const shown = screens.filter(({ name }) => root === ROOT_OUTSIDE || name !== 'OnboardingView');

  return (
    <Stack.Navigator
      screenOptions={{
        ...options,
        headerTitleAlign: 'center',
        // In the middle, a title needs both sides alike.
        headerRightContainerStyle: undefined,
      }}
    >
      {shown.map(({ name, screen }) => (
        <Stack.Screen key={name} name={name} {...screen} />
      ))}
    </Stack.Navigator>
  );
}
