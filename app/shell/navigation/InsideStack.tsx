import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerProgress,
} from '@react-navigation/drawer';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import i18n from '@/i18n';
import { SidebarView } from '@/screens/rooms-list/SidebarView';
import { useColors } from '@/theme';
import { createMainTabs } from './mainTabs';
import type { Place } from './routes';
import { ModalAnimation, StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

const ChatsStackNavigator = createScreenStack('ChatsStackNavigator', 'phone', { animation: StackAnimation });
const { TabNavigator, ProfileStackNavigator } = createMainTabs('phone', ChatsStackNavigator);
const AdminPanelStackNavigator = createScreenStack('AdminPanelStackNavigator', 'phone', {
  animation: StackAnimation,
});
const Drawer = createDrawerNavigator();

/** Behind the screens, where no key and no screen reader may come upon it while it is closed. */
function DrawerContent({ navigation, state }: DrawerContentComponentProps) {
  const progress = useDrawerProgress();
  const visibility = useAnimatedStyle(() => ({ display: progress.get() > 0 ? 'flex' : 'none' }));
  return (
    <Animated.View style={[{ flex: 1 }, visibility]}>
      <SidebarView navigation={navigation} state={state} />
    </Animated.View>
  );
}

function DrawerNavigator() {
  const { backdropOpacity } = useColors();
  return (
    <Drawer.Navigator
      drawerContent={(props) => <DrawerContent {...props} />}
      screenOptions={{
        headerShown: false,
        swipeEnabled: false,
        drawerType: 'back',
        overlayColor: `rgba(0,0,0,${backdropOpacity})`,
        overlayAccessibilityLabel: i18n.t('Close'),
      }}
    >
      <Drawer.Screen name="TabNavigator" component={TabNavigator} />
      <Drawer.Screen name="ProfileStackNavigator" component={ProfileStackNavigator} />
      <Drawer.Screen name="AdminPanelStackNavigator" component={AdminPanelStackNavigator} />
    </Drawer.Navigator>
  );
}

const createSheet = (place: Place) =>
  createScreenStack(place, 'phone', { animation: StackAnimation, isSheet: true });

const NewMessageStackNavigator = createSheet('NewMessageStackNavigator');
const E2ESaveYourPasswordStackNavigator = createSheet('E2ESaveYourPasswordStackNavigator');
const E2EEnterYourPasswordStackNavigator = createSheet('E2EEnterYourPasswordStackNavigator');

/** The logged-in user's screens on a phone or in a narrow window. */
export const InsideStack = createScreenStack('InsideStack', 'phone', {
  navigators: {
    DrawerNavigator,
    NewMessageStackNavigator,
    E2ESaveYourPasswordStackNavigator,
    E2EEnterYourPasswordStackNavigator,
  },
  animation: { ...ModalAnimation, presentation: 'modal' },
});
