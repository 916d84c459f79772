import { Q } from '@nozbe/watermelondb';
import { createElement } from 'react';
import { Provider } from 'react-redux';
import { create } from 'react-test-renderer';

import { DatabaseManager, prepareCreate, saveBatch, type SubscriptionRecord } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { useRoom } from '@/screens/room/useRoom';
import { useRoomHistory } from '@/screens/room/useRoomHistory';
import { store } from '@/store';
import { setRoomInFront } from '@/store/actions/room';
import { selectServerSuccess } from '@/store/actions/server';
import { BaseDevice } from '@/sync/models/oneDevice/BaseDevice';
import { URL } from '@/sync/models/oneDevice/BaseServer';
import { removalWatcher } from '@/sync/rooms/removalWatcher';
import { roomsWatcher } from '@/sync/rooms/roomsWatcher';

import { useRooms } from '../useRooms';
import type { Server } from './Server';

const servers = DatabaseManager.servers;

/** Notes a server as one that has never told of its rooms. */
export async function prepareServer() {
  const [record] = await servers.get('servers').query(Q.where('id', URL)).fetch();
  await saveBatch(servers, () => [
    record
      ? record.prepareUpdate((row) => void (row.roomsUpdatedAt = null))
      : prepareCreate(servers.get('servers'), URL, () => {}),
  ]);
}

/** A device with the list of rooms on its screen, and perhaps a room. */
export class Device extends BaseDevice<Server> {
  protected watchers = [roomsWatcher, removalWatcher];
  private list?: { unmount(): void };
  private screen?: { rid: string; root: { unmount(): void } };
  shown?: ReturnType<typeof useRooms>;
  history?: ReturnType<typeof useRoomHistory>;
  readonly drafts = new Map<string, string>();
  /** Rooms looked at with the app in front and all that was unread on the device, and the newest message there. */
  readonly seen = new Map<string, Date>();

  constructor(server: Server) {
    super(server);
    AppEventEmitter.on('ROOM_REMOVED', this.leaveRemoved);
  }

  /** As the screen of a room does. */
  private readonly leaveRemoved = ({ rid }: { rid: string }) => {
    if (rid === this.openRoom) this.leave();
  };

  async empty() {
    AppEventEmitter.off('ROOM_REMOVED', this.leaveRemoved);
    await super.empty();
  }

  start() {
    store.dispatch(selectServerSuccess(URL, '6.0.0'));
    super.start();
    const note = (shown: ReturnType<typeof useRooms>) => (this.shown = shown);
    const List = () => {
      note(useRooms());
      return null;
    };
    this.list = create(createElement(Provider, { store } as never, createElement(List)));
  }

  get openRoom() {
    return this.screen?.rid;
  }

  async open(rid: string) {
    this.leave();
    const { context, server } = this;
    const row = await this.row(rid);
    if (!row) return;
    const { t } = row;
    const member = server.members.get(rid);
    const stored = await context.database.get('messages').query(Q.where('rid', rid)).fetchIds();
    const unread = server.in(rid).filter(({ ts, tmid }) => member && !tmid && +ts >= +member.ls);
    if (
      member &&
      store.getState().app.foreground &&
      row.unread === member.unread &&
      +row.ls === +member.ls &&
      unread.length >= member.unread &&
      unread.every(({ _id }) => stored.includes(_id))
    )
      this.seen.set(rid, server.in(rid).at(-1)?.ts ?? new Date(0));

    const note = (history: ReturnType<typeof useRoomHistory>) => (this.history = history);
    const Room = () => {
      const { stored: room, type } = useRoom(context, { rid, t } as never, () => {});
      note(useRoomHistory(context, { rid, t: type }, room));
      return null;
    };
    store.dispatch(setRoomInFront({ rid }));
    this.screen = { rid, root: create(createElement(Provider, { store } as never, createElement(Room))) };
  }

  leave() {
    this.screen?.root.unmount();
    store.dispatch(setRoomInFront(null));
    this.screen = undefined;
    this.history = undefined;
  }

  protected close() {
    this.leave();
    this.list?.unmount();
    this.shown = undefined;
    this.seen.clear();
  }

  rows = (): Promise<SubscriptionRecord[]> => this.context.database.get('subscriptions').query().fetch();
  row = async (rid: string) => (await this.rows()).find(({ id }) => id === rid);
}
