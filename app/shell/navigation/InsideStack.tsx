import {
  createDrawerNavigator,
  type DrawerContentComponentProps,
  useDrawerProgress,
} from '@react-navigation/drawer';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { AttachmentView } from '@/screens/attachment/AttachmentView';
import { VideoPlayerView } from '@/screens/attachment/VideoPlayerView';
import { JitsiMeetView } from '@/screens/call/JitsiMeetView';
import { MarkdownTableView, tableOptions } from '@/screens/message/markdown/MarkdownTableView';
import { formOptions, getFormId, ModalBlockView } from '@/screens/message/blocks/ModalBlockView';
import { RoomView, roomOptions } from '@/screens/room/RoomView';
import { RoomsListView } from '@/screens/rooms-list/RoomsListView';
import { SidebarView } from '@/screens/rooms-list/SidebarView';
import { ShareView, shareOptions } from '@/screens/share/ShareView';
import { useColors } from '@/theme';
import { navigationOptions as pickerOptions, PickerView } from '@/ui/PickerView';

import { createMainTabs, ProfileStackNavigator } from './mainTabs';
import { ModalAnimation, StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

const ChatsStackNavigator = createScreenStack(
  {
    RoomsListView: { component: RoomsListView },
    RoomView: { component: RoomView, options: roomOptions },
    MarkdownTableView: { component: MarkdownTableView, options: tableOptions },
    PickerView: { component: PickerView, options: pickerOptions },
  },
  StackAnimation,
);

const TabNavigator = createMainTabs(ChatsStackNavigator);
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
      }}
    >
      <Drawer.Screen name="TabNavigator" component={TabNavigator} />
      <Drawer.Screen name="ProfileStackNavigator" component={ProfileStackNavigator} />
    </Drawer.Navigator>
  );
}

/** The logged-in user's screens on a phone or in a narrow window. */
export const InsideStack = createScreenStack(
  {
    DrawerNavigator: { component: DrawerNavigator, options: { headerShown: false } },
    ModalBlockView: { component: ModalBlockView, options: formOptions, getId: getFormId },
    ShareView: { component: ShareView, options: shareOptions },
    AttachmentView: { component: AttachmentView, options: { gestureEnabled: false } },
    JitsiMeetView: { component: JitsiMeetView, options: { headerShown: false } },
    VideoPlayerView: { component: VideoPlayerView, options: { headerShown: false, gestureEnabled: false } },
  },
  { ...ModalAnimation, presentation: 'modal' },
);
