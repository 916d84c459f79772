/*
 * Shows the screens placed in SetUsernameStack under a header that carries the server from the
 * store as its title.
 */
import { createStackNavigator } from '@react-navigation/stack';

import { useAppSelector } from '@/store';

import { defaultHeader } from './screenOptions';
import { screensIn } from './screenStack';

const Stack = createStackNavigator();
/**
 * 'phone' serves a tablet too: the route table gives this stack the same screens in both layouts.
 */
const screens = screensIn('SetUsernameStack', 'phone');

/** What a logged-in user without a name sees. */
export function SetUsernameStack() {
  const title = useAppSelector((state) => state.server.server);
  return (
    <Stack.Navigator screenOptions={{ ...defaultHeader, title }}>
      {screens.map(({ name, screen }) => (
        <Stack.Screen key={name} name={name} {...screen} />
      ))}
    </Stack.Navigator>
  );
}
