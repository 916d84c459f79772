import type { ServerRoom } from '@/client/operations/types';
import { getRoomTitle, getUidDirectMessage, type RoomNaming } from '@/lib/rooms';
import { NavigationService } from '@/navigation/NavigationService';
import type { RouteName } from '@/navigation/types';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

/** A stored room, or with `search` what the server found. */
export type RoomItem = RoomNaming & {
  /** Where the room's back button leads. */
  backKey?: RouteName;
  /** Of an omnichannel conversation. */
  visitor?: unknown;
  search?: boolean;
  /** The person to talk to, with `search`: the id where it is known, since a user name may be another one's later. */
  _id?: string;
  username?: string;
};

export type RoomParams = {
  rid?: string;
  /** Shows this thread of the room. */
  tmid?: string;
  name?: string;
  t?: string;
  prid?: string | null;
  room?: RoomItem;
  /** What the server says of a room that the user only looks into. */
  described?: ServerRoom;
  backKey?: RouteName;
  visitor?: unknown;
  roomUserId?: string;
  jumpToMessageId?: string;
  /** A message to answer, and where it stands if that is elsewhere. */
  message?: unknown;
  messageRoom?: RoomNaming;
};

type Options = Omit<RoomParams, 'room'> & {
  item?: RoomItem;
  /** Opens the screen in place of the usual way, such as a screen's own push. */
  navigationMethod?: (route: 'RoomView', params: RoomParams) => void;
};

/** A person found on the server stands for the conversation with them, under a name in place of a room's id. */
const isPerson = ({ t, search, rid, username }: RoomItem) =>
  t === 'd' && search && (!rid || rid === username);

/** What the screen of a room is opened with. */
export function describeRoom(item: RoomItem): RoomParams {
  const state = store.getState();
  const user = getUserSelector(state);
  return {
    rid: item.rid,
    name: getRoomTitle(item, state.settings, user.username),
    t: item.t,
    prid: item.prid,
    room: item,
    backKey: item.backKey,
    visitor: item.visitor,
    roomUserId: getUidDirectMessage(item, user.id),
  };
}

/**
 * Opens a room's screen in place of the one shown so far and of its threads, unless a screen has its own way. Where the item
 * is a person it opens as well, and finds or begins the conversation itself: whoever has gone on by then stays there.
 */
export async function goRoom({ item = {}, navigationMethod, ...params }: Options): Promise<void> {
  // Beside the rooms list there is always one room screen, which takes the new room in place of its old one.
  const isBeside = store.getState().app.isMasterDetail;
  const room = isPerson(item) ? { ...item, rid: undefined, name: item.username } : item;
  const shown = { ...describeRoom(room), ...params };
  if (!isBeside && navigationMethod) return navigationMethod('RoomView', shown);
  NavigationService.uncover('RoomView');
  NavigationService.navigate('RoomView', shown);
}
