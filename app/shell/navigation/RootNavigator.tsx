import { NavigationContainer } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';

import { setCurrentScreen } from '@/lib/log';
import { HomeView } from '@/screens/rooms-list/HomeView';
import { useAppSelector } from '@/shell/store';
import {
  ROOT_INSIDE,
  ROOT_LOADING,
  ROOT_NEW_SERVER,
  ROOT_OUTSIDE,
  ROOT_SET_USERNAME,
} from '@/shell/store/actions/app';
import { useTheme } from '@/shell/theme';

import { getActiveRouteName } from './activeRoute';
import { AuthLoading } from './AuthLoading';
import { navigationRef, routeNameRef } from './NavigationService';
import { OutsideStack } from './OutsideStack';
import { navigationTheme } from './screenOptions';
import { SetUsernameStack } from './SetUsernameStack';

const Stack = createStackNavigator();

function reportScreen() {
  const name = getActiveRouteName(navigationRef.getRootState());
  if (name && name !== routeNameRef.current) setCurrentScreen(name);
  routeNameRef.current = name;
}

/** Mounts the one top-level navigator that the store's root names. */
export function RootNavigator() {
  const root = useAppSelector((state) => state.app.root);
  const { theme } = useTheme();
  if (!root) return null;

  return (
    <NavigationContainer
      ref={navigationRef}
      theme={navigationTheme(theme)}
      documentTitle={{ enabled: false }}
      onReady={reportScreen}
      onStateChange={reportScreen}
    >
      <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none', cardStyle: { flex: 1 } }}>
        {root === ROOT_LOADING ? <Stack.Screen name="AuthLoading" component={AuthLoading} /> : null}
        {root === ROOT_OUTSIDE || root === ROOT_NEW_SERVER ? (
          <Stack.Screen name="OutsideStack" component={OutsideStack} />
        ) : null}
        {root === ROOT_INSIDE ? <Stack.Screen name="InsideStack" component={HomeView} /> : null}
        {root === ROOT_SET_USERNAME ? (
          <Stack.Screen name="SetUsernameStack" component={SetUsernameStack} />
        ) : null}
      </Stack.Navigator>
    </NavigationContainer>
  );
}
