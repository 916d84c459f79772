/*
 * Chooses the content from the route's parameters: the open room if there is an id and a server
 * context, a new conversation if there is a username but no id, and otherwise an empty screen.
 * What the content learns, such as a thread's name or the room that was found, goes back into the
 * parameters with setParams. The changed route then sets the header options again and can bring in
 * other content.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useState } from 'react';

import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { system } from '@/platform/system';
import { getContext } from '@/sync/context';
import { describeRoom } from '@/sync/rooms/goRoom';
import { useColors } from '@/theme';
import { lazyPart } from '@/ui/lazyPart';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { EmptyRoom } from './list/EmptyRoom';
import { NewConversation } from './NewConversation';
import { roomHeaderOptions } from './RoomHeader';
import { useThreadName } from './useThreadName';

const OpenRoom = lazyPart(async () => (await import('../furtherScreens')).OpenRoom);

/** The screen of one room, or of one thread in it. Another one starts it afresh. */
export function RoomView({ route, navigation }: ScreenProps<'RoomView'>) {
  const { roomBackground } = useColors();
  // getContext runs once, as the initialiser of the state, so this screen keeps the context it
  // started with.
  const [context] = useState(getContext);
  const { rid, tmid, backKey, room } = route.params ?? {};
  const username = rid ? undefined : room?.username;

  useLayoutEffect(() => {
    navigation.setOptions(roomHeaderOptions({ navigation, route }));
  }, [navigation, route]);

  useThreadName(route.params ?? {}, (name) => navigation.setParams({ name }));

  // Whichever way the user goes back, a room opened from another tab leads there.
  useEffect(() => {
    if (!backKey) return;
    return navigation.addListener('beforeRemove', ({ data }) => {
      const isBack = data.action.type === 'GO_BACK' || data.action.type === 'POP';
      // beforeRemove is sent before the screen goes, so the jump waits in a timer until the
      // current removal has been dealt with.
      if (isBack) setTimeout(() => NavigationService.navigate(backKey));
    });
  }, [navigation, backKey]);

  // Beside the rooms list the room's screen is for good, and never removed.
  const isLasting = useIsFocused() && navigation.getState().routes[0]?.key === route.key;
  // Since no removal happens here, the back press itself has to lead to the other tab. It clears
  // backKey first, which ends this effect, so the next press is no longer caught. Returning true
  // marks the press as handled, while escape is passed on.
  useEffect(() => {
    if (!backKey || !isLasting) return;
    const subscription = system.onBackPress((key) => {
      if (key === 'escape') return false;
      navigation.setParams({ backKey: undefined });
      NavigationService.navigate(backKey);
      return true;
    });
    return () => subscription.remove();
  }, [navigation, backKey, isLasting]);

  return (
    <ThemedSafeAreaView testID="room-view" style={{ backgroundColor: roomBackground }}>
      <ThemedStatusBar />
      {rid && context ? (
        <OpenRoom
          key={JSON.stringify([rid, tmid])}
          context={context}
          params={{ ...route.params, rid }}
          push={(params) => navigation.push('RoomView', params)}
          describe={(described) => navigation.setParams({ described })}
        />
      ) : username ? (
        <NewConversation
          key={room?._id ?? username}
          person={{ ...room, username }}
          onFound={(found) => navigation.setParams({ ...describeRoom(found), backKey })}
        />
      ) : (
        <EmptyRoom isOpen={false} />
      )}
    </ThemedSafeAreaView>
  );
}

RoomView.preload = OpenRoom.preload;
