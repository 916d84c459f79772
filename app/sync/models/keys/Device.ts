import { type Life, live, settle } from '../clock';
import { Line, type Mishap } from './Line';
import type { App } from './loadApp';
import { person, RID, type Server, URL } from './Server';

type Context = NonNullable<ReturnType<App['getContext']>>;

/** A text that somebody has written, as it stands in it and nowhere else. */
export type Written = {
  mark: string;
  device: Device;
  id?: string;
  /** More than one while an edit is under way: either may be what is stored. */
  texts: string[];
  /** The id of the message that it quotes. */
  quotes?: string;
  /** Given up by whoever logged out. */
  isGivenUp?: boolean;
  /** Written for an encrypted room, whatever becomes of that: no call may ever carry it in clear. */
  isSecret: boolean;
};

/** What relies on an answer of just before the room was encrypted may still go out in clear. */
const UNDER_WAY = 300;
/** Where answers take long. */
const LONG_UNDER_WAY = 6000;

/** A phone or a browser with the app, and who uses it. */
export class Device {
  readonly userId: string;
  readonly line: Line;
  life: Life = { isOver: false };
  context!: Context;
  isIn = false;
  isLeaving = false;
  /** Ended by the server, which the device may not have heard yet. */
  isSessionOver = false;
  private watchers: { cancel(): void }[] = [];
  private room?: { stop(): void };

  constructor(
    readonly name: string,
    readonly app: App,
    private readonly server: Server,
    private readonly written: Written[],
    mishaps: { call: string; mishap: Mishap }[],
  ) {
    this.userId = name[0]!;
    this.line = new Line(this, server, mishaps);
  }

  run = <T>(job: () => T): T => live(this.life, job);

  /** The user does something, and doesn't wait for its end. */
  start = (job: () => Promise<unknown>) => void this.run(job).catch(() => {});

  hear = (stream: string, eventName: string, args: unknown[]) => this.line.hear(stream, eventName, args);

  /** No call may carry a text of the encrypted room, whichever it is. */
  noteCall(call: string, given: object) {
    const limit = this.line.isPrompt ? UNDER_WAY : LONG_UNDER_WAY;
    const mustEncrypt = Date.now() >= this.server.encryptedAt + limit;
    const sent = JSON.stringify(given);
    const leaked = this.written.find(
      ({ mark, isSecret }) => (isSecret || mustEncrypt) && sent.includes(mark),
    );
    if (leaked) this.server.fault ??= { kind: 'sent in clear', detail: `${leaked.mark} in ${call}` };
  }

  private get user() {
    return { ...person(this.userId), id: this.userId, token: `token of ${this.userId}` } as never;
  }

  /** As the app starts with a stored session, or after the login form. */
  async enter(isNewLogin: boolean, isEncryptionOn: boolean) {
    const { app, user, userId } = this;
    const { dispatch } = app.store;
    this.life = { isOver: false };
    await this.run(async () => {
      dispatch({ type: app.APP.INIT } as never);
      dispatch({ type: app.APP_STATE.FOREGROUND } as never);
      dispatch(app.encryptionSet());
      dispatch(app.addSettings({ E2E_Enable: isEncryptionOn }));
      this.watchers = [app.watch(app.encryptionWatcher), app.watch(app.roomsWatcher)] as never;
      if (!isNewLogin) await app.openDataFor(URL, userId);
      this.context = { server: URL, client: this.line.connect(), database: app.getDatabase(URL) } as never;
      app.setContext(this.context);
      app.failUnfinished(this.context).catch(() => {});
      if (isNewLogin) {
        await app.giveDataTo(URL, user);
        await app.storeSession(URL, user);
      } else dispatch(app.setUser(user));
      this.isIn = true;
      this.isSessionOver = false;
      this.context.client.onStreamData('back', this.catchUp);
      if (this.line.isUp) this.askFirst();
    });
  }

  /** What waits for the login can ask first what its room has become. */
  private askFirst = () => {
    const { server, written } = this;
    const isWaiting = ({ device, id }: Written) => device === this && !server.find(id);
    if (server.room.encrypted) for (const entry of written.filter(isWaiting)) entry.isSecret = true;
    this.catchUp();
  };

  /** What `session/catchUp.ts` does, without what has nothing to do with keys. */
  private catchUp = () => {
    const { app, context, user } = this;
    app.store.dispatch(app.loginSuccess(user));
    app.startEncryption(context);
    void app.getEncryption(context).retryWaiting();
    app.store.dispatch(app.roomsRequest());
    app.sendUnfinished(context);
    app.tellLogin(context);
  };

  async reconnect() {
    if (this.line.isUp) return;
    this.line.isUp = true;
    if (this.isSessionOver) await this.logOut(true);
    if (!this.isIn) return;
    this.line.renew();
    this.run(this.askFirst);
  }

  openRoom() {
    if (this.isIn) this.room ??= this.run(() => this.app.followRoom(this.context, RID));
  }

  leaveRoom() {
    this.run(() => this.room?.stop());
    this.room = undefined;
  }

  endSession() {
    if (!this.isIn) return;
    this.isSessionOver = true;
    this.line.tellEnd(() => this.isSessionOver && void this.logOut(true));
  }

  get canLogIn() {
    return !this.isIn && !this.isLeaving && this.line.isUp;
  }

  /** As `session/logoutWatcher.ts` has it. */
  async logOut(isForced: boolean) {
    if (!this.isIn) return;
    const { app } = this;
    this.isIn = false;
    this.isLeaving = true;
    this.leaveRoom();
    await this.run(async () => {
      app.store.dispatch(app.encryptionStop());
      app.store.dispatch(app.logout(isForced));
      await (isForced ? app.forgetSession(URL) : app.forgetServer(URL));
    });
    this.end();
    this.isLeaving = false;
  }

  /** The page, or the app, ends without a word. */
  end() {
    const { app } = this;
    this.life.isOver = true;
    this.watchers.forEach((watcher) => watcher.cancel());
    this.room = undefined;
    this.context?.database.end();
    app.setContext(undefined);
    app.atWork.clear();
    (app.onePage as unknown as { locks: Map<string, unknown> }).locks.clear();
    for (const rid of app.store.getState().room.rooms) app.store.dispatch(app.unsubscribeRoom(rid));
  }

  async restart(isEncryptionOn: boolean) {
    if (!this.isIn) return;
    this.end();
    await settle();
    await this.enter(false, isEncryptionOn);
  }

  /** Leaves nothing on the device. */
  async empty() {
    this.end();
    await settle();
    const database = this.app.getDatabase(URL);
    const sqls = Object.keys(database.schema.tables).map((table) => [`delete from "${table}"`, []]);
    // To make the tables anew would take most of the time.
    await live(undefined, () => database.write(() => database.adapter.unsafeExecute({ sqls } as never)));
    database.end();
    this.kept.clear();
  }

  findMessages = () =>
    this.run(async () => {
      const rows = await this.context.database.get('messages').query().fetch();
      return rows.sort((a, b) => +a.ts - +b.ts);
    });

  private findRooms = () => this.run(() => this.context.database.get('subscriptions').query().fetch());

  findRoom = async () => (this.isIn ? (await this.findRooms())[0] : undefined);

  findRoomKey = async () => (await this.findRooms())[0]?.E2EKey;

  /** Also that of a room from which its user was removed. */
  async holdsRoomKey() {
    if (!this.isIn || this.isSessionOver) return false;
    const { rooms } = this.app.getEncryption(this.context) as unknown as {
      rooms: Map<string, { isReady: boolean }>;
    };
    const hasDraft = [...this.kept.keys()].some((name) => name.includes(RID));
    if (rooms.get(RID)?.isReady || hasDraft) return true;
    const left = await this.run(() => this.context.database.get('rooms').query().fetch());
    return !!(await this.findRoomKey()) || left.some(({ formerE2EKey }) => formerE2EKey);
  }

  private get kept() {
    return (this.app.secretStore as unknown as { kept: Map<string, string> }).kept;
  }
  private readKept = (name: string) => this.kept.get(`${URL}-${name}`);

  get shownPassword() {
    return this.readKept(this.app.E2E_RANDOM_PASSWORD_KEY);
  }
  get publicKey() {
    return this.readKept(this.app.E2E_PUBLIC_KEY);
  }
  get privateKey() {
    return this.readKept(this.app.E2E_PRIVATE_KEY);
  }
  get encryption() {
    return this.app.store.getState().encryption;
  }
}
