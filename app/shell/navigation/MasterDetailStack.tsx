/*
 * Builds the navigator tree for wide windows: a permanent drawer shows the rooms list, and the
 * tabs with the open room lie beside it. Sheets open in a transparent modal above both columns, so
 * the columns stay visible behind them.
 */
import { createDrawerNavigator } from '@react-navigation/drawer';
import { useFocusEffect } from '@react-navigation/native';
import type { StackScreenProps } from '@react-navigation/stack';
import { StyleSheet } from 'react-native';

import { setKeyCommands } from '@/lib/keyCommands';
import { layoutDirection } from '@/platform/layoutDirection';
import { RoomsListView } from '@/screens/rooms-list/RoomsListView';
import { useColors } from '@/theme';
import { MAX_SIDEBAR_WIDTH } from '@/theme/layout';

import { createMainTabs } from './mainTabs';
import { ModalContainer } from './ModalContainer';
import { FadeFromCenterModal, StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

const RoomStack = createScreenStack('ChatsStackNavigator', 'tablet', { animation: StackAnimation });

function ChatsStackNavigator() {
  // The function is passed directly because its identity is stable: the effect runs when the chats
  // gain focus. An inline arrow would run it again on every render.
  useFocusEffect(setKeyCommands);
  return <RoomStack />;
}

const { TabNavigator } = createMainTabs('tablet', ChatsStackNavigator);
const Drawer = createDrawerNavigator();

/** The rooms list for good, and the tabs beside it. */
function DrawerNavigator() {
  const { separatorColor } = useColors();
  return (
    <Drawer.Navigator
      drawerContent={() => <RoomsListView />}
      screenOptions={{
        headerShown: false,
        drawerType: 'permanent',
        drawerPosition: layoutDirection.drawerPosition,
        drawerStyle: {
          width: MAX_SIDEBAR_WIDTH,
          borderEndWidth: StyleSheet.hairlineWidth,
          borderEndColor: separatorColor,
        },
      }}
    >
      <Drawer.Screen name="TabNavigator" component={TabNavigator} />
    </Drawer.Navigator>
  );
}

const SheetStack = createScreenStack('ModalStackNavigator', 'tablet', {
  animation: StackAnimation,
  isSheet: true,
});

/**
 * The `navigation` passed on is that of the outer stack, not of `SheetStack`. Its `pop()`
 * therefore removes the whole sheet, however many screens have been opened inside it.
 */
function ModalStackNavigator({ navigation }: StackScreenProps<Record<string, undefined>>) {
  return (
    <ModalContainer navigation={navigation}>
      <SheetStack />
    </ModalContainer>
  );
}

/** The logged-in user's screens on a tablet, in two columns. */
export const MasterDetailStack = createScreenStack('MasterDetailStack', 'tablet', {
  navigators: { DrawerNavigator, ModalStackNavigator },
  animation: { ...FadeFromCenterModal, presentation: 'transparentModal' },
});
