/*
 * Carries out requests to leave or delete a room or team: asks the server, then closes the
 * screens, shows a toast and takes the rooms out of the device's store. Both kinds of request run
 * through the same sagas, and a `Way` supplies the server call, texts and log events in which they
 * differ. `handle` admits one request at a time for a room id and passes it to `giveUp`, which
 * turns to `explain` for the alert if something fails. The server context is taken once at the
 * start and checked again after the wait for the server.
 */
import { call, put, takeEvery } from 'typed-redux-saga';

import i18n, { type TextKey } from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { undoneText } from '@/lib/errorText';
import { events, logError, logEvent } from '@/lib/log';
import type { RoomType } from '@/lib/rooms';
import { refusalId } from '@/platform/refusal';
import { type deleteRoom, type leaveRoom, removedRoom } from '@/store/actions/room';
import { ROOM } from '@/store/actionTypes';

import { getContext, isCurrent, type ServerContext } from '../context';
import { askForChange } from './heardRooms';
import { leaveScreens } from './openScreens';
import { removeRoom, watchLoss } from './storeRooms';

type Leaving = ReturnType<typeof leaveRoom>;
type Deletion = ReturnType<typeof deleteRoom>;

type Way<Request> = {
  event: keyof typeof events;
  failureEvent: keyof typeof events;
  ask(client: ServerContext['client'], request: Request): Promise<unknown>;
  /**
   * Looked up with the request's `roomType`, as is `failed`.
   */
  done: Record<'channel' | 'team', TextKey>;
  failed: Record<'channel' | 'team', TextKey>;
  /** Refusals that the user can do something about, by the server's names for them. */
  reasons: TextKey[];
};

const leaving: Way<Leaving> = {
  event: 'RA_LEAVE',
  failureEvent: 'RA_LEAVE_F',
  // A team is left by its name, a single room by id and type. `selected` names the team's rooms to
  // leave along with it.
  ask: (client, { roomType, room, selected }) =>
    roomType === 'team'
      ? client.leaveTeam({ teamName: room.name ?? '', rooms: selected })
      : client.leaveRoom(room.rid, room.t as RoomType),
  done: { channel: 'Left_The_Room_Successfully', team: 'Left_The_Team_Successfully' },
  failed: { channel: 'leaving_room', team: 'leaving_room' },
  reasons: ['error-you-are-last-owner', 'last-owner-can-not-be-removed'],
};

const deletion: Way<Deletion> = {
  event: 'RI_EDIT_DELETE',
  failureEvent: 'RI_EDIT_DELETE_F',
  ask: (client, { roomType, room, selected }) =>
    roomType === 'team'
      ? client.deleteTeam({ teamId: room.teamId ?? '', roomsToRemove: selected })
      : client.deleteRoom(room.rid, room.t as RoomType),
  done: { channel: 'Deleted_The_Room_Successfully', team: 'Deleted_The_Team_Successfully' },
  failed: { channel: 'deleting_room', team: 'deleting_team' },
  reasons: [],
};

/**
 * A refusal listed in `reasons` is its own text key; anything else gets the general words for the
 * action. Deletion lists none, so it comes to the general words each time.
 */
function explain<Request extends Leaving | Deletion>(
  way: Way<Request>,
  { roomType }: Request,
  error: unknown,
) {
  const reason = way.reasons.find((id) => id === refusalId(error));
  if (reason) return i18n.t(reason);
  const words = i18n.t('There_was_an_error_while_action', { action: i18n.t(way.failed[roomType]) });
  return undoneText(error, words);
}

/** Has each room given up once at a time: a second press must not turn the first one's success into a failure. */
function follow<Request extends Leaving | Deletion>(way: Way<Request>) {
  // Shared by all sagas that `takeEvery` starts from one `follow` call, so it must live outside
  // `handle`.
  const underWay = new Set<string>();

  function* giveUp(context: ServerContext, request: Request) {
    const { roomType, room, selected = [] } = request;
    // A team with two selected rooms gives three ids, a channel without any just its own.
    const gone = [room.rid, ...selected];
    // Must begin before the server is asked: the catch below uses it to decide whether a failed
    // call still deserves an alert.
    const tellIfGone = watchLoss(context, room.rid);
    try {
      const isLatest = yield* call(askForChange, context, () => way.ask(context.client, request));
      // The wait may outlast the context. Nothing more is shown or removed then, but `handle`
      // still frees the id and puts `removedRoom`.
      if (!isCurrent(context)) return;
      leaveScreens(gone);
      AppEventEmitter.emit('Toast', { message: i18n.t(way.done[roomType]) });
      // The server tells of it as well, but not to a device whose connection is just being renewed.
      for (const rid of gone) yield* call(() => removeRoom(context, rid, isLatest).catch(logError));
    } catch (error) {
      if (isCancelled(error) || !isCurrent(context)) return;
      logEvent(events[way.failureEvent]);
      logError(error);
      if (!tellIfGone()) showErrorAlert(explain(way, request, error), i18n.t('Oops'));
    }
  }

  return function* handle(request: Request) {
    const context = getContext();
    const { rid } = request.room;
    if (!context || underWay.has(rid)) return;
    underWay.add(rid);
    logEvent(events[way.event]);
    // `giveUp` catches a failed server call itself, so the two steps below follow failure as well
    // as success.
    yield* giveUp(context, request);
    underWay.delete(rid);
    yield* put(removedRoom(rid));
  };
}

/** Leaves and deletes rooms and teams. */
export function* removalWatcher() {
  yield* takeEvery(ROOM.LEAVE, follow(leaving));
  yield* takeEvery(ROOM.DELETE, follow(deletion));
}
