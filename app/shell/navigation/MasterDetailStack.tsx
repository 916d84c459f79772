import { createDrawerNavigator } from '@react-navigation/drawer';
import { useFocusEffect } from '@react-navigation/native';
import type { StackScreenProps } from '@react-navigation/stack';

import { AttachmentView } from '@/screens/attachment/AttachmentView';
import { VideoPlayerView } from '@/screens/attachment/VideoPlayerView';
import { JitsiMeetView } from '@/screens/call/JitsiMeetView';
import { MarkdownTableView, tableOptions } from '@/screens/message/markdown/MarkdownTableView';
import { formOptions, getFormId, ModalBlockView } from '@/screens/message/blocks/ModalBlockView';
import { RoomView, roomOptions } from '@/screens/room/RoomView';
import { RoomsListView } from '@/screens/rooms-list/RoomsListView';
import { ProfileView, profileOptions } from '@/screens/settings/ProfileView';
import { SettingsView, settingsOptions } from '@/screens/settings/SettingsView';
import { ShareView, shareOptions } from '@/screens/share/ShareView';
import { setKeyCommands } from '@/lib/keyCommands';
import { MAX_SIDEBAR_WIDTH } from '@/theme/layout';
import { navigationOptions as pickerOptions, PickerView } from '@/ui/PickerView';

import { createMainTabs } from './mainTabs';
import { ModalContainer } from './ModalContainer';
import { FadeFromCenterModal, StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

const RoomStack = createScreenStack(
  { RoomView: { component: RoomView, options: roomOptions } },
  StackAnimation,
);

function ChatsStackNavigator() {
  useFocusEffect(setKeyCommands);
  return <RoomStack />;
}

const TabNavigator = createMainTabs(ChatsStackNavigator);
const Drawer = createDrawerNavigator();

/** The rooms list for good, and the tabs beside it. */
function DrawerNavigator() {
  return (
    <Drawer.Navigator
      drawerContent={() => <RoomsListView />}
      screenOptions={{
        headerShown: false,
        drawerType: 'permanent',
        drawerStyle: { width: MAX_SIDEBAR_WIDTH },
      }}
    >
      <Drawer.Screen name="TabNavigator" component={TabNavigator} />
    </Drawer.Navigator>
  );
}

/** In a sheet, the first screen has a button that closes it. */
const inSheet =
  <Props extends object, Options>(options: (props: Props & { isMasterDetail: true }) => Options) =>
  (props: Props) =>
    options({ ...props, isMasterDetail: true });

const SheetStack = createScreenStack(
  {
    PickerView: { component: PickerView, options: pickerOptions },
    MarkdownTableView: { component: MarkdownTableView, options: inSheet(tableOptions) },
    ModalBlockView: { component: ModalBlockView, options: formOptions, getId: getFormId },
    ShareView: { component: ShareView, options: shareOptions },
    SettingsView: { component: SettingsView, options: inSheet(settingsOptions) },
    ProfileView: { component: ProfileView, options: inSheet(profileOptions) },
  },
  StackAnimation,
);

function ModalStackNavigator({ navigation }: StackScreenProps<Record<string, undefined>>) {
  return (
    <ModalContainer navigation={navigation}>
      <SheetStack />
    </ModalContainer>
  );
}

/** The logged-in user's screens on a tablet, in two columns. */
export const MasterDetailStack = createScreenStack(
  {
    DrawerNavigator: { component: DrawerNavigator, options: { headerShown: false } },
    ModalStackNavigator: { component: ModalStackNavigator, options: { headerShown: false } },
    AttachmentView: { component: AttachmentView, options: { gestureEnabled: false } },
    JitsiMeetView: { component: JitsiMeetView, options: { headerShown: false } },
    VideoPlayerView: { component: VideoPlayerView, options: { headerShown: false, gestureEnabled: false } },
  },
  { ...FadeFromCenterModal, presentation: 'transparentModal' },
);
