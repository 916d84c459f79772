import { Q } from '@nozbe/watermelondb';
import { createElement } from 'react';
import { Provider } from 'react-redux';
import { create } from 'react-test-renderer';

import { getDatabase, type MessageRecord } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import * as onePage from '@/platform/onePage';
import { useRoom } from '@/screens/room/useRoom';
import { useRoomHistory } from '@/screens/room/useRoomHistory';
import { store, watch } from '@/store';
import { connectSuccess } from '@/store/actions/connect';
import { loginSuccess, setUser } from '@/store/actions/login';
import { unsubscribeRoom } from '@/store/actions/room';
import { roomsRequest } from '@/store/actions/rooms';
import { APP, APP_STATE } from '@/store/actionTypes';
import { type ServerContext, setContext } from '@/sync/context';
import {
  getMessageById,
  loadMessagesForRoom,
  loadNextMessages,
  loadSurroundingMessages,
  loadThreadMessages,
  MESSAGE_TYPE_ANY_LOAD,
  MESSAGE_TYPE_LOAD_NEXT_CHUNK,
} from '@/sync/messages';
import { atWork } from '@/sync/messages/deliver';
import { failUnfinished, sendUnfinished } from '@/sync/messages/unfinished';
import { type Life, live, settle } from '@/sync/models/clock';
import { roomsWatcher } from '@/sync/rooms/roomsWatcher';

import { ME, RID, type Server, URL } from './Server';

type Shown = ReturnType<typeof useRoomHistory>;

export const isMarker = ({ t }: MessageRecord) => MESSAGE_TYPE_ANY_LOAD.includes(t ?? '');

/** A device with the app. */
export class Device {
  context!: ServerContext;
  life: Life = { isOver: false };
  private watcher?: { cancel(): void };
  private screen?: { unmount(): void };
  shown?: Shown;

  constructor(private server: Server) {}

  /** As the app starts: with the user of before, who is not logged in yet. */
  start() {
    this.life = { isOver: false };
    live(this.life, () => {
      store.dispatch({ type: APP.INIT } as never);
      store.dispatch({ type: APP_STATE.FOREGROUND } as never);
      store.dispatch(setUser({ id: ME._id, username: ME.username, name: ME.name, token: 'token' }));
      this.watcher = watch(roomsWatcher);
      const database = getDatabase(URL);
      this.context = { server: URL, client: this.server.connect(), database } as never;
      setContext(this.context);
      failUnfinished(this.context).catch(() => {});
    });
    this.connect();
  }

  /** The session stands: as `sync/session/catchUp.ts`. */
  connect() {
    if (!this.server.isUp) return;
    live(this.life, () => {
      store.dispatch(connectSuccess());
      store.dispatch(
        loginSuccess({ id: ME._id, username: ME.username, name: ME.name, token: 'token' } as never),
      );
      this.server.client!.hear('login', {});
      store.dispatch(roomsRequest());
      sendUnfinished(this.context);
      AppEventEmitter.emit('connected');
    });
  }

  get isOpen() {
    return !!this.screen;
  }

  open() {
    if (this.screen) return;
    const { context } = this;
    const note = (shown: Shown) => (this.shown = shown);
    const Room = () => {
      const { stored, type } = useRoom(context, { rid: RID, t: 'c' } as never, () => {});
      note(useRoomHistory(context, { rid: RID, t: type }, stored));
      return null;
    };
    this.screen = create(createElement(Provider, { store } as never, createElement(Room)));
  }

  leave() {
    this.screen?.unmount();
    this.screen = undefined;
    this.shown = undefined;
  }

  /** The page ends without a word, with all it was at. What is stored stays. */
  async end() {
    this.life.isOver = true;
    this.watcher?.cancel();
    this.context.database.end();
    setContext(undefined);
    this.leave();
    await settle();
    atWork.clear();
    (onePage as unknown as { locks: Map<string, unknown> }).locks.clear();
    for (const rid of store.getState().room.rooms) store.dispatch(unsubscribeRoom(rid));
  }

  /** Leaves nothing on the device. */
  async empty() {
    await this.end();
    const database = getDatabase(URL);
    const sqls = Object.keys(database.schema.tables).map((table) => [`delete from "${table}"`, []]);
    await database.write(() => database.adapter.unsafeExecute({ sqls } as never));
    database.end();
  }

  rows = (): Promise<MessageRecord[]> =>
    this.context.database.get('messages').query(Q.where('rid', RID), Q.sortBy('ts', Q.asc)).fetch();

  async markers() {
    return (await this.rows()).filter(isMarker).reverse();
  }

  /** As `screens/room/OpenRoom.tsx`. */
  loadMore = (marker: MessageRecord) =>
    marker.t === MESSAGE_TYPE_LOAD_NEXT_CHUNK
      ? loadNextMessages(this.context, { rid: RID, loaderItem: marker })
      : loadMessagesForRoom(this.context, { rid: RID, t: 'c', loaderItem: marker });

  /** As `screens/room/useJump.ts`. */
  async jump(id: string) {
    const { context } = this;
    if (await getMessageById(context, id)) return;
    const tmid = this.server.find(id)?.tmid;
    if (tmid) await loadThreadMessages(context, { rid: RID, tmid });
    else await loadSurroundingMessages(context, { rid: RID, messageId: id });
  }
}
