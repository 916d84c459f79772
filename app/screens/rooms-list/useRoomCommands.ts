/*
 * Maps key presses to actions of the rooms list. Each press is first turned into a function or
 * undefined, then run, and the listener answers whether there was one. App-wide commands are tried
 * before those that pick a room.
 */
import { useEffect } from 'react';

import {
  handleCommandAddNewServer,
  handleCommandNextRoom,
  handleCommandPreviousRoom,
  handleCommandSearching,
  handleCommandSelectRoom,
  handleCommandShowNewMessage,
  handleCommandShowPreferences,
  onKeyCommand,
} from '@/lib/keyCommands';
import { NavigationService } from '@/navigation/NavigationService';
import type { KeyPress } from '@/platform/keyCommands.types';
import { store } from '@/store';
import { appStart, ROOT_NEW_SERVER } from '@/store/actions/app';
import { serverInitAdd } from '@/store/actions/server';
import { getRoomInFront } from '@/store/selectors';

import { openRoom } from './openRoom';
import { startSearch } from './roomSearch';
import { openSettings } from './RoomsHeader';
import type { RoomItem } from './RoomsListItem';

/** The room that a key stands for: by its number in the list, or beside the one that is open. */
function chooseRoom(key: KeyPress, rooms: RoomItem[]): RoomItem | undefined {
  // Keys count from 1: "3" gives index 2. A number beyond the list gives undefined, so the key
  // counts as not handled.
  if (handleCommandSelectRoom(key)) return rooms[Number(key.input) - 1];
  const inFront = getRoomInFront(store.getState())?.rid;
  // This is -1 when the open room isn't listed or none is open: "previous" then finds nothing,
  // while "next" gives the first room.
  const current = rooms.findIndex(({ rid }) => rid === inFront);
  if (handleCommandPreviousRoom(key)) return rooms[current - 1];
  if (handleCommandNextRoom(key)) return rooms[current + 1];
  return undefined;
}

const writeNewMessage = () => NavigationService.navigate('NewMessageView');

function addServer() {
  store.dispatch(serverInitAdd(store.getState().server.server));
  store.dispatch(appStart({ root: ROOT_NEW_SERVER }));
}

/** Answers a hardware keyboard. `rooms` are those listed, if any are. */
export function useRoomCommands(rooms: RoomItem[]) {
  // `choose` holds the list it was made with, so a new list needs a new subscription; what
  // `onKeyCommand` returns serves as the cleanup.
  useEffect(() => {
    const choose = (key: KeyPress) => {
      if (handleCommandShowPreferences(key)) return openSettings;
      if (handleCommandSearching(key)) return startSearch;
      if (handleCommandShowNewMessage(key)) return writeNewMessage;
      if (handleCommandAddNewServer(key)) return addServer;
      const room = chooseRoom(key, rooms);
      return room && (() => openRoom(room));
    };
    return onKeyCommand((key) => {
      const act = choose(key);
      act?.();
      return Boolean(act);
    });
  }, [rooms]);
}
