import { useState } from 'react';

import { events, logEvent } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { getContext, type ServerContext } from '@/sync/context';
import { goRoom, type RoomItem } from '@/sync/rooms/goRoom';
import { watchScreen } from '@/sync/watchScreen';

/** Opens a room above this screen; one that is open below is returned to. */
export function openAbove(navigation: ScreenProps<'RoomInfoView'>['navigation'], item: RoomItem) {
  logEvent(events.RI_GO_ROOM_USER);
  const { routes, index } = navigation.getState();
  const place = routes.findLastIndex(({ name, params = {} }) => {
    const { rid, tmid } = params as { rid?: string; tmid?: string };
    return name === 'RoomView' && rid === item.rid && !tmid;
  });
  if (place >= 0) navigation.pop(index - place);
  else void goRoom({ item, navigationMethod: (route, params) => navigation.push(route, params) });
}

/** One thing at a time is looked up and opened, mostly a room, and none once the user has left the screen. */
export function useOpening<Item = RoomItem>(
  navigation: { isFocused(): boolean },
  open: (item: Item) => void,
) {
  const [isOpening, setOpening] = useState(false);

  const openRoom = async (
    find: (context: ServerContext) => Item | Promise<Item>,
    onFailure: (error: unknown) => void,
  ) => {
    const context = getContext();
    if (!context || isOpening || !navigation.isFocused()) return;
    const isWanted = watchScreen();
    setOpening(true);
    try {
      const item = await find(context);
      if (isWanted()) open(item);
    } catch (error) {
      if (isWanted()) onFailure(error);
    } finally {
      setOpening(false);
    }
  };

  return { isOpening, openRoom };
}
