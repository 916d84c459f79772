/*
 * Builds the bottom tabs for one layout. The chats stack is handed in by the caller, while the
 * other three are made here from the route table with the same animation. The tab bar is drawn by
 * `MainTabBar`, and each tab's content is wrapped in `OnlyInFront`.
 */
import { createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import { type ComponentType, memo } from 'react';

import { MainTabBar, type MainTabOptions } from '@/screens/rooms-list/MainTabBar';

import { OnlyInFront } from './OnlyInFront';
import type { Layout } from './routes';
import { StackAnimation } from './screenOptions';
import { createScreenStack } from './screenStack';

const CHATS: MainTabOptions = { tabBarLabel: '消息', iconName: 'chatbubble-ellipses' };
/**
 * The contacts tab is the only one whose label depends on the layout.
 */
const CONTACTS: Record<Layout, MainTabOptions> = {
  phone: { tabBarLabel: '通讯录', iconName: 'people' },
  tablet: { tabBarLabel: '联系人', iconName: 'people' },
};
const DISCOVER: MainTabOptions = { tabBarLabel: 'Halvora', iconName: 'ios-compass' };
const PROFILE: MainTabOptions = { tabBarLabel: '我的', iconName: 'person' };

/** The bottom tabs, and the stack of the last one, which a phone's drawer shows too. */
export function createMainTabs(layout: Layout, ChatsStackNavigator: ComponentType) {
  // Each call makes new component types, which React would mount afresh with their state lost. It
  // is therefore to be called once per layout and not while rendering.
  const Tab = createBottomTabNavigator();
  const ContactsStackNavigator = createScreenStack('ContactsStackNavigator', layout, {
    animation: StackAnimation,
    isTab: true,
  });
  const DiscoverStackNavigator = createScreenStack('DiscoverStackNavigator', layout, {
    animation: StackAnimation,
    isTab: true,
  });
  const ProfileStackNavigator = createScreenStack('ProfileStackNavigator', layout, {
    animation: StackAnimation,
    isTab: true,
  });
  // Takes no props, so with `memo` a new render of the parent stops here.
  const TabNavigator = memo(function TabNavigator() {
    return (
      <Tab.Navigator
        tabBar={(props) => <MainTabBar {...props} />}
        screenLayout={({ children }) => <OnlyInFront>{children}</OnlyInFront>}
        screenOptions={{ headerShown: false }}
      >
        <Tab.Screen name="ChatsStackNavigator" component={ChatsStackNavigator} options={CHATS} />
        <Tab.Screen
          name="ContactsStackNavigator"
          component={ContactsStackNavigator}
          options={CONTACTS[layout]}
        />
        <Tab.Screen name="DiscoverStackNavigator" component={DiscoverStackNavigator} options={DISCOVER} />
        <Tab.Screen name="ProfileStackNavigator" component={ProfileStackNavigator} options={PROFILE} />
      </Tab.Navigator>
    );
  });
  // The same component as in the last tab, but mounted elsewhere it has a state of its own.
  return { TabNavigator, ProfileStackNavigator };
}
