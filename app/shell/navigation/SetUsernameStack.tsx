import { createStackNavigator } from '@react-navigation/stack';

import { SetUsernameView } from '@/screens/auth/SetUsernameView';
import { useAppSelector } from '@/store';

import { defaultHeader } from './screenOptions';

const Stack = createStackNavigator();

/** What a logged-in user without a name sees. */
export function SetUsernameStack() {
  const server = useAppSelector((state) => state.server.server);
  return (
    <Stack.Navigator screenOptions={defaultHeader}>
      <Stack.Screen name="SetUsernameView" component={SetUsernameView} options={{ title: server }} />
    </Stack.Navigator>
  );
}
