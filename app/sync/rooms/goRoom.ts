import type { ServerRoom } from '@/client/operations/types';
import { getRoomTitle, getUidDirectMessage, type RoomNaming } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import type { RouteName } from '@/navigation/types';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext, isCurrent } from '@/sync/context';

/** A stored room, or with `search` what the server found. */
export type RoomItem = RoomNaming & {
  /** Where the room's back button leads. */
  backKey?: RouteName;
  /** Of an omnichannel conversation. */
  visitor?: unknown;
  /** Of a visitor who waits: the inquiry's, by which an agent takes it. */
  _id?: string;
  search?: boolean;
  /** The person to talk to, with `search`. */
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
  /** A message to answer. */
  message?: unknown;
};

type Options = Omit<RoomParams, 'room'> & {
  item?: RoomItem;
  /** Opens the screen in place of the usual way, such as a screen's own push. */
  navigationMethod?: (route: 'RoomView', params: RoomParams) => void;
};

/** A person found on the server stands for the conversation with them, under a name in place of a room's id. */
const isPerson = ({ t, search, rid, username }: RoomItem) =>
  t === 'd' && search && (!rid || rid === username);

/** Answers nothing when the user has moved on to another server meanwhile. */
async function startConversation({ username = '', fname, backKey }: RoomItem): Promise<RoomItem | undefined> {
  const context = getContext();
  if (!context) return undefined;
  const { room } = await context.client.createDirectMessage(username);
  return isCurrent(context) ? { rid: room._id, name: username, fname, t: 'd', backKey } : undefined;
}

function open(item: RoomItem, { navigationMethod, ...params }: Omit<Options, 'item'>) {
  const state = store.getState();
  const user = getUserSelector(state);
  // Beside the rooms list there is always one room screen, which takes the new room in place of its old one.
  const navigate = (!state.app.isMasterDetail && navigationMethod) || NavigationService.navigate;
  navigate('RoomView', {
    rid: item.rid,
    name: getRoomTitle(item, state.settings, user.username),
    t: item.t,
    prid: item.prid,
    room: item,
    backKey: item.backKey,
    visitor: item.visitor,
    roomUserId: getUidDirectMessage(item, user.id),
    ...params,
  });
}

/** Opens a room's screen, first starting the conversation where the item is a person. Never fails. */
export async function goRoom({ item = {}, ...options }: Options): Promise<void> {
  if (!isPerson(item)) return open(item, options);
  try {
    const room = await startConversation(item);
    if (room) open(room, options);
  } catch (error) {
    showFailure(error);
  }
}
