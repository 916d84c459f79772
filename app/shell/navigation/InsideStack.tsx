/*
 * Builds the navigator tree for narrow windows: a modal stack over a drawer, which in turn holds
 * the tabs, the profile stack and the admin stack. Three sheet stacks sit beside the drawer in the
 * outer stack, so they open over it. The drawer's content and the screens beside it both watch the
 * drawer's status, so that one is out of reach while the other is in use.
 */
import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerProgress,
  useDrawerStatus,
} from '@react-navigation/drawer';
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import i18n from '@/i18n';
import { SidebarView } from '@/screens/rooms-list/SidebarView';
import { useColors } from '@/theme';
import { useSheetKeys } from '@/ui/useSheetKeys';
import { createMainTabs } from './mainTabs';
import { OnlyInFront } from './OnlyInFront';
import type { Place } from './routes';
import { ModalAnimation, StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

/**
 * Navigators are created once at module level. Created during a render they would be new component
 * types each time, and their screens would be remounted and lose their state.
 */
const ChatsStackNavigator = createScreenStack('ChatsStackNavigator', 'phone', { animation: StackAnimation });
const { TabNavigator, ProfileStackNavigator } = createMainTabs('phone', ChatsStackNavigator);
const AdminPanelStackNavigator = createScreenStack('AdminPanelStackNavigator', 'phone', {
  animation: StackAnimation,
});
const Drawer = createDrawerNavigator();

/** Behind the screens, where no key and no screen reader may come upon it while it is closed. */
function DrawerContent({ navigation, state }: DrawerContentComponentProps) {
  const progress = useDrawerProgress();
  const isOpen = useDrawerStatus() === 'open';
  const [isShown, setShown] = useState(false);
  const content = useRef<View>(null);
  // Runs on the UI thread as the drawer slides, but passes on just the crossing of zero: progress
  // 0, 0.3, 1 sets `isShown` to true once, not on every frame. State belongs to the React thread,
  // hence `scheduleOnRN`.
  useAnimatedReaction(
    () => progress.get() > 0,
    (isUncovered, before) => {
      if (isUncovered !== before) scheduleOnRN(setShown, isUncovered);
    },
  );
  // Both conditions count, since the status follows the navigation state and `isShown` follows the
  // slide. When opening starts, the status is already open while the content is still `display:
  // 'none'`.
  useSheetKeys(content, !isOpen || !isShown);
  return (
    <View ref={content} tabIndex={-1} style={[styles.content, !isShown && styles.hidden]}>
      <SidebarView navigation={navigation} state={state} />
    </View>
  );
}

/**
 * A component of its own because `useDrawerStatus` is a hook that has to run inside the drawer,
 * which `screenLayout` provides for each screen.
 */
const BesideDrawer = ({ children }: { children: ReactNode }) => (
  <OnlyInFront isCovered={useDrawerStatus() === 'open'}>{children}</OnlyInFront>
);

function DrawerNavigator() {
  const { backdropOpacity } = useColors();
  return (
    <Drawer.Navigator
      drawerContent={(props) => <DrawerContent {...props} />}
      screenLayout={({ children }) => <BesideDrawer>{children}</BesideDrawer>}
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

/**
 * The place name given here is also the key under which `InsideStack` lists the stack, so the two
 * must stay the same.
 */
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

const styles = StyleSheet.create({
  content: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 },
  hidden: { display: 'none' },
});
