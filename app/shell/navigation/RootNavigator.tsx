/*
 * Picks the one navigator to show from two values in the store: the root, and whether the layout
 * is master-detail. Each case is a conditional screen of a stack without header or animation, so a
 * change of root swaps the whole tree beneath it. Beside that, it keeps `homesRef` in step with
 * the layout and sets the time at which the code of the remaining screens is preloaded.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { useEffect, useLayoutEffect } from 'react';
import { Platform } from 'react-native';

import { AppEventEmitter } from '@/lib/appEvents';
import { homesRef } from '@/navigation/NavigationService';
import { useAppSelector } from '@/store';
import {
  ROOT_INSIDE,
  ROOT_LOADING,
  ROOT_NEW_SERVER,
  ROOT_OUTSIDE,
  ROOT_SET_USERNAME,
} from '@/store/actions/app';

import { AppNavigation } from './AppNavigation';
import { AuthLoading } from './AuthLoading';
import { InsideStack } from './InsideStack';
import { MasterDetailStack } from './MasterDetailStack';
import { OutsideStack } from './OutsideStack';
import { homesIn, preloadScreens } from './screenStack';
import { SetUsernameStack } from './SetUsernameStack';

const Stack = createStackNavigator();

/** From the first rooms, or the first screen to log in, to the code of the other screens. A phone only has to start it. */
const PRELOAD_DELAY = Platform.OS === 'web' ? 100 : 3000;
/** Where no rooms come: without a network, or behind another screen. */
const LONGEST_WAIT = 5000;

/** Mounts the one top-level navigator that the store's root names. */
export function RootNavigator() {
  const root = useAppSelector((state) => state.app.root);
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);

  useLayoutEffect(() => {
    // Layout effects run before passive ones, so a `useEffect` of the same commit already finds
    // the homes of the right layout.
    homesRef.current = homesIn(isMasterDetail ? 'tablet' : 'phone');
  }, [isMasterDetail]);

  const isInside = root === ROOT_INSIDE;
  // Going from ROOT_OUTSIDE to ROOT_NEW_SERVER changes neither flag, so a timer that is under way
  // runs on.
  const isStarted = Boolean(root) && root !== ROOT_LOADING;
  useEffect(() => {
    if (!isStarted) return;
    let start = setTimeout(preloadScreens, isInside ? LONGEST_WAIT : PRELOAD_DELAY);
    // Drops what is left of the wait and counts afresh: with a delay of 3000, rooms shown after 1
    // second bring the start forward from 5 seconds to 4.
    const startSoon = () => {
      clearTimeout(start);
      start = setTimeout(preloadScreens, PRELOAD_DELAY);
    };
    AppEventEmitter.on('ROOMS_SHOWN', startSoon);
    return () => {
      clearTimeout(start);
      AppEventEmitter.off('ROOMS_SHOWN', startSoon);
    };
  }, [isStarted, isInside]);

  // Has to follow the hooks, which React needs in the same order at each render.
  if (!root) return null;

  return (
    <AppNavigation>
      <Stack.Navigator screenOptions={{ headerShown: false, animation: 'none', cardStyle: { flex: 1 } }}>
        {root === ROOT_LOADING ? <Stack.Screen name="AuthLoading" component={AuthLoading} /> : null}
        {root === ROOT_OUTSIDE || root === ROOT_NEW_SERVER ? (
          <Stack.Screen name="OutsideStack" component={OutsideStack} />
        ) : null}
        {root === ROOT_INSIDE && isMasterDetail ? (
          <Stack.Screen name="MasterDetailStack" component={MasterDetailStack} />
        ) : null}
        {root === ROOT_INSIDE && !isMasterDetail ? (
          <Stack.Screen name="InsideStack" component={InsideStack} />
        ) : null}
        {root === ROOT_SET_USERNAME ? (
          <Stack.Screen name="SetUsernameStack" component={SetUsernameStack} />
        ) : null}
      </Stack.Navigator>
    </AppNavigation>
  );
}
