/*
 * Runs the app's store, watchers and database as one simulated device against a model server, for
 * models to extend. Starting opens a new life, fills the store, sets the context and then
 * connects, which logs in and catches up if the server is up. Ending tears this down within the
 * same process, so it also has to clear what modules and the store still hold. Stored rows outlast
 * an end and are there for the next start, unless the device is emptied.
 */
import { getDatabase } from '@/database';
import * as onePage from '@/platform/onePage';
import { store, watch } from '@/store';
import { connectSuccess } from '@/store/actions/connect';
import { loginSuccess, setUser } from '@/store/actions/login';
import { unsubscribeRoom } from '@/store/actions/room';
import { roomsRequest } from '@/store/actions/rooms';
import { APP, APP_STATE } from '@/store/actionTypes';

import { tellLogin } from '../../awaitLogin';
import { type ServerContext, setContext } from '../../context';
import { atWork } from '../../messages/deliver';
import { failUnfinished, sendUnfinished } from '../../messages/unfinished';
import { roomsWatcher } from '../../rooms/roomsWatcher';
import { type Life, live, settle } from '../clock';
import { type BaseServer, ME, URL } from './BaseServer';

/** A device with the app, as far as each model needs it. */
export abstract class BaseDevice<Server extends BaseServer & { connect(): object }> {
  context!: ServerContext;
  life: Life = { isOver: false };
  protected watchers: Parameters<typeof watch>[0][] = [roomsWatcher];
  private running: { cancel(): void }[] = [];

  constructor(protected server: Server) {}

  /** Closes all that is on the screen. */
  protected abstract close(): void;

  /** As the app starts: with the user of before, who is not logged in yet. */
  start() {
    // A new object, not the old one reset: whatever still holds the last life goes on finding it
    // over.
    this.life = { isOver: false };
    live(this.life, () => {
      store.dispatch({ type: APP.INIT } as never);
      store.dispatch({ type: APP_STATE.FOREGROUND } as never);
      store.dispatch(setUser({ id: ME._id, username: ME.username, name: ME.name, token: 'token' }));
      this.running = this.watchers.map((watcher) => watch(watcher));
      const database = getDatabase(URL);
      this.context = { server: URL, client: this.server.connect(), database } as never;
      setContext(this.context);
      // Heard from the server's renewLate(), after a user stream that was slow to begin, so
      // catching up can happen a second time on one connection.
      this.context.client.onStreamData('back', this.catchUp);
      failUnfinished(this.context).catch(() => {});
    });
    this.connect();
  }

  /** As `sync/session/catchUp.ts`. */
  private catchUp = () => {
    store.dispatch(roomsRequest());
    sendUnfinished(this.context);
    tellLogin(this.context);
  };

  /** The session stands. */
  connect() {
    // With the server down the app stays started but not logged in, and connect() has to be called
    // again once it is up.
    if (!this.server.isUp) return;
    live(this.life, () => {
      store.dispatch(connectSuccess());
      store.dispatch(
        loginSuccess({ id: ME._id, username: ME.username, name: ME.name, token: 'token' } as never),
      );
      this.server.hear('login', {});
      this.catchUp();
    });
  }

  /** The page ends without a word, with all it was at. What is stored stays. */
  async end() {
    this.life.isOver = true;
    for (const watcher of this.running) watcher.cancel();
    this.context.database.end();
    setContext(undefined);
    this.close();
    await settle();
    // Work and locks are kept in modules, which would vanish with a real page but outlive this
    // one.
    atWork.clear();
    (onePage as unknown as { locks: Map<string, unknown> }).locks.clear();
    for (const rid of store.getState().room.rooms) store.dispatch(unsubscribeRoom(rid));
  }

  /** Leaves nothing on the device. */
  async empty() {
    await this.end();
    // Asked for anew, as end() has ended the one in the context. The rows go, the tables stay.
    const database = getDatabase(URL);
    const sqls = Object.keys(database.schema.tables).map((table) => [`delete from "${table}"`, []]);
    await database.write(() => database.adapter.unsafeExecute({ sqls } as never));
    database.end();
  }
}
