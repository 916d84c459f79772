import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { type ComponentType, memo } from 'react';

import { MainTabBar, type MainTabOptions } from '@/screens/rooms-list/MainTabBar';
import { ProfileView, profileOptions } from '@/screens/settings/ProfileView';
import { SettingsView, settingsOptions } from '@/screens/settings/SettingsView';
import { navigationOptions as pickerOptions, PickerView } from '@/ui/PickerView';

import { StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

export const ProfileStackNavigator = createScreenStack(
  {
    ProfileView: { component: ProfileView, options: profileOptions },
    PickerView: { component: PickerView, options: pickerOptions },
    SettingsView: { component: SettingsView, options: settingsOptions },
  },
  StackAnimation,
);

const CHATS: MainTabOptions = { tabBarLabel: '消息', iconName: 'chatbubble-ellipses' };
const PROFILE: MainTabOptions = { tabBarLabel: '我的', iconName: 'person' };

/** The bottom tabs. Only the first differs between a narrow and a wide window. */
export function createMainTabs(ChatsStackNavigator: ComponentType) {
  const Tab = createBottomTabNavigator();
  return memo(function TabNavigator() {
    return (
      <Tab.Navigator tabBar={(props) => <MainTabBar {...props} />} screenOptions={{ headerShown: false }}>
        <Tab.Screen name="ChatsStackNavigator" component={ChatsStackNavigator} options={CHATS} />
        <Tab.Screen name="ProfileStackNavigator" component={ProfileStackNavigator} options={PROFILE} />
      </Tab.Navigator>
    );
  });
}
