/*
 * Runs the app's modules as browser pages against model servers, without screens. `open` takes a
 * slot of loaded modules and calls `select`, which gives the app a context whose client comes from
 * `connectTo`. `connect` or `logIn` then sets the login that the client's calls need, and
 * `catchUp` sends what was left unfinished and loads the rooms. Jobs run under the slot's `life`,
 * which `close` ends. `connect` and `expel` ask `isStill` after waiting, since the page may have
 * moved on by then. `serveUploads` brings files to the same servers.
 */
import { Q } from '@nozbe/watermelondb';

import { MessageStatus } from '@/lib/messageStatus';

import { browser, endLife, loadPage, type PageLife } from '../browser';
import { live } from '../clock';
import { changesIn, CutOff, filesIn, LATENCY, OneTooMany, payload, type Server } from './Server';

type App = typeof import('./app');
type Context = NonNullable<ReturnType<App['getContext']>>;
type Login = { id: string; token: string };

export const ROOMS = ['r0', 'r1'];

/** Under which the browser keeps the address of the server in use. */
export const CURRENT = 'current';

/** Modules are costly to load: each sequence uses those of the one before. */
export type Slot = { life: PageLife; app: App; isTaken: boolean };
const slots: Slot[] = [];

/**
 * A slot is marked as taken before the first await, so two pages that open together can't get the
 * same one. Closing a page doesn't free its slot: a page opened, closed and opened again in one
 * sequence uses two.
 */
export async function takeSlot(urls: string[]): Promise<Slot> {
  let slot = slots.find(({ isTaken }) => !isTaken);
  if (!slot) {
    const life: PageLife = { isOver: false };
    slot = { life, app: loadPage<App>(life, () => require('./app')), isTaken: true };
    slots.push(slot);
  }
  slot.isTaken = true;
  slot.life.isOver = false;
  for (const url of urls) {
    // An ended page's last write has no end.
    slot.app.getDatabase(url).end();
    // A page that ended while it opens a file would spoil the modules for the next.
    await slot.app.getDatabase(url).readPerson();
  }
  return slot;
}

/** To be called between two sequences: a page that has ended stays so until then. */
export function releaseSlots() {
  // The modules outlive the sequence, so the context and the work noted in them have to be cleared
  // by hand before another page gets them.
  for (const slot of slots) {
    slot.app.setContext(undefined);
    slot.app.atWork.clear();
    slot.isTaken = false;
  }
}

/** A page of the app in a browser, or the share window, and who uses it. */
export class Page {
  /**
   * Unset while the page is closed, and also while it opens, until `takeSlot` has answered.
   */
  slot?: Slot;
  /**
   * Keeps a second `open` from taking another slot while the first still waits and `slot` is
   * unset.
   */
  private isOpening = false;
  private tellEnd = () => {};
  context?: Context;
  /** Each opening of a server has a login of its own, and keeps it once the user has gone on. */
  private line: { login?: Login } = {};
  /**
   * Ids of uploads whose check is under way, so that a repeated `watchUploads` doesn't start a
   * second one for the same row.
   */
  private awaited = new Set<string>();
  /** In the session in which it has looked for what arrived unheard. */
  private lookedAs?: Login;
  /** The user is being logged in or out. */
  isBusy = false;

  constructor(
    private readonly servers: Server[],
    readonly isShareWindow = false,
  ) {}

  get app() {
    return this.slot!.app;
  }
  /**
   * Needs a context. Without one nothing is found, and the assertion merely hides that from the
   * compiler, so `connect` tests the context before it uses the server.
   */
  get server() {
    return this.servers.find(({ url }) => url === this.context?.server)!;
  }
  get user() {
    const { login, share } = this.app.store.getState();
    return (this.isShareWindow ? share.user : login.user) as Partial<Login>;
  }
  /**
   * The slot is tested first because `user` reads the store through it and would throw on a closed
   * page.
   */
  get isIn() {
    return !!this.slot && !!this.context && !this.isBusy && !!this.user.token;
  }

  private get login() {
    return this.line.login;
  }
  /**
   * Writes to the line of the newest client only. A client made earlier holds its own line, so a
   * login set here never reaches its calls.
   */
  private set login(login) {
    this.line.login = login;
  }

  /** Lets the page do something, whose end nobody waits for. */
  start = (job: () => Promise<unknown>) => {
    const tell = (error: unknown) => void browser.errors.add(`Not caught: ${error}`);
    if (this.slot) live(this.slot.life, () => void job().catch(tell));
  };

  /**
   * To be asked after an await: the page may have closed or opened another server meanwhile, and
   * what was read before then belongs to the old context.
   */
  private isStill = (context: Context) => this.context === context && this.app.isCurrent(context);

  async open() {
    if (this.slot || this.isOpening) return;
    this.isOpening = true;
    // A start without room says so, and is tried again. A server that opens without it keeps nothing.
    browser.fullFor = 0;
    const slot = await takeSlot(this.servers.map(({ url }) => url));
    this.isOpening = false;
    this.slot = slot;
    const { app, life } = slot;
    const restart = () => {
      // A restart asked for by a life that this page has already left does nothing. Otherwise the
      // page closes, and only an ordinary page opens again; a share window stays closed.
      if (this.slot !== slot) return;
      this.close();
      if (!this.isShareWindow) void this.open();
    };
    // The page that asks for it has ended by then.
    life.restart = () => live(undefined, restart);
    const { dispatch } = app.store;
    live(life, () => {
      // A slot used before still has the listeners of its former page, which would act for a life
      // that is over.
      app.AppEventEmitter.all.clear();
      app.AppEventEmitter.on('DATA_LOST', ({ database }) => {
        // Losing the database of a server that is no longer in use is no reason to restart.
        if (app.getContext()?.database === database) life.restart!();
      });
      dispatch({ type: app.APP.INIT } as never);
      dispatch(app.shareSelectServer({}));
      this.start(() => this.select(browser.secrets.get(CURRENT) ?? this.servers[0]!.url));
      if (!this.isShareWindow) this.start(() => app.removeLeftFiles());
    });
  }

  /** As `session/selectServerWatcher.ts` has it, or `share/shareSession.ts` in the share window. */
  async select(url: string) {
    browser.fullFor = 0;
    const { app } = this;
    const { dispatch, getState } = app.store;
    const former = getState().login.user;
    app.leaveServer();
    // Cleared before the reads below, so `isIn` is false until the new server is ready.
    this.context = undefined;
    if (!this.isShareWindow) {
      dispatch(app.selectServerRequest(url));
      // Written before the first await: a page that ends halfway through the change opens on the
      // new server next time.
      browser.secrets.set(CURRENT, url);
    }
    const user = await app.readStoredUser(url);
    if (user?.id) await app.openDataFor(url, user.id);
    if (this.isShareWindow) {
      if (!user) return this.close();
      dispatch(app.shareSelectServer({ server: url }));
      dispatch(app.shareSetUser(user));
    } else {
      // Names each field of the former user as undefined, then lays the stored ones over them.
      // From `{ id: 'a', token: 't' }` to a stored `{ id: 'b' }` this gives `{ id: 'b', token:
      // undefined }`, so no token is carried over to the other server.
      const without = Object.fromEntries(Object.keys(former).map((field) => [field, undefined]));
      dispatch(app.setUser({ ...without, ...user }));
    }
    // `connectTo` also begins a new line, so `login` is empty from here until `connect` or `logIn`
    // sets it, even if the stored user has a token.
    const context = { server: url, client: this.connectTo(url), database: app.getDatabase(url) } as never;
    this.context = context;
    app.setContext(context);
    if (!this.isShareWindow) {
      this.start(() => app.failUnfinished(context));
      app.followOtherPages(context, () => this.isIn && this.server.isUp && !!this.login);
    }
    if (user) this.start(() => this.connect());
  }

  /** Resumes the session. */
  async connect(): Promise<void> {
    const { context, server } = this;
    if (!context || this.isBusy) return;
    // Noted before the wait and compared after it: if the server has another connection by then,
    // this attempt is dropped.
    const { connection } = server;
    await new Promise((resolve) => setTimeout(resolve, 2 * LATENCY));
    const { id, token } = this.user;
    if (!this.isStill(context) || !server.isUp || connection !== server.connection || !id || !token) return;
    // An ended session makes an ordinary page forget it. The share window just stays without a
    // login and leaves what is stored alone.
    if (!server.sessions.has(token)) return this.isShareWindow ? undefined : this.expel();
    this.login = { id, token };
    if (!this.isShareWindow) this.catchUp();
  }

  /**
   * Both callers set `login` first. The client refuses calls made without one, so the unfinished
   * messages sent from here would fail.
   */
  private catchUp() {
    const { app, context, user } = this;
    app.store.dispatch(app.connectSuccess());
    app.store.dispatch(app.loginSuccess(user as never));
    app.sendUnfinished(context!);
    app.tellLogin(this.context!);
    this.start(() => this.loadRooms());
  }

  /** The server has ended the session, unless another page has logged in anew. */
  private async expel(): Promise<void> {
    const { app, context, user } = this;
    const { server } = context!;
    const stored = await app.readStoredUser(server);
    if (!this.isStill(context!)) return;
    // With token `t1` here and `t2` stored for the same id, the page takes over `t2` and connects
    // again. If the id differs, or the token is the same or gone, the session is forgotten.
    if (stored?.token && stored.token !== user.token && stored.id === user.id) {
      app.store.dispatch(app.setUser(stored));
      return this.connect();
    }
    await this.leave(() => app.forgetSession(server));
  }

  private async leave(forget: () => Promise<void>) {
    const { app } = this;
    // While this is set, `connect` and `logIn` return at once. It is reset even if forgetting
    // fails, or the page could never log in again.
    this.isBusy = true;
    app.store.dispatch(app.logout());
    this.context = this.login = undefined;
    await forget().finally(() => (this.isBusy = false));
  }

  async logOut() {
    // Read beforehand, because `leave` clears the context that `server` is found by.
    const { url } = this.server;
    await this.leave(() => this.app.forgetServer(url));
  }

  /** The server's answer may take its time, in which others log in. */
  async logIn(id: string, delay = 0) {
    if (!this.slot || this.isBusy || this.user.token) return;
    const { app } = this;
    const url = browser.secrets.get(CURRENT)!;
    app.wantLogin();
    this.isBusy = true;
    // Also true after a logout, which leaves no context: the server is then opened anew before the
    // login.
    if (this.context?.server !== url) await this.select(url);
    const user = { id, username: id, name: id, roles: [], token: `${id} ${Date.now()}` };
    // The session exists on the server before the delay, so it remains there even if the page ends
    // before it has stored the token.
    this.server.sessions.add(user.token);
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay));
    try {
      // The data is handed to the user before the store names them, and the session is stored
      // last. A page that ends in between finds no trace of this login in storage from
      // `storeSession`.
      await app.giveDataTo(url, user as never);
      app.store.dispatch(app.setUser(user));
      this.login = user;
      this.catchUp();
      await app.storeSession(url, user as never);
    } finally {
      this.isBusy = false;
    }
  }

  /** As an open room does after a gap. */
  async loadRooms() {
    const { app, context, server } = this;
    if (!context) return;
    for (const rid of ROOMS)
      await app.storeMessages(context, rid, changesIn(server, rid) as never).catch(() => {});
  }

  /**
   * Does nothing while `open` still waits for its slot, so that page opens all the same. On an
   * open page it ends the life first, then lets a waiting `find` answer with nothing.
   */
  close() {
    if (!this.slot) return;
    endLife(this.slot.life);
    this.tellEnd();
    this.slot = this.context = this.login = undefined;
    this.awaited.clear();
    this.isBusy = false;
  }

  /** What the app knows as its client. */
  private connectTo(url: string) {
    const { app, life } = this.slot!;
    const server = this.servers.find((each) => each.url === url)!;
    const line: typeof this.line = {};
    this.line = line;
    // Two sets, so that `abort` leaves the sending of texts alone and `abortTexts` stops nothing
    // else.
    const underWay = new Set<() => void>();
    const texts = new Set<() => void>();

    const call = <T>(name: string, work: (login: Login) => T, calls = underWay) =>
      browser.answer(life, async () => {
        // Taken when the call starts: a login that changes during the call doesn't alter whose
        // call it is.
        const { login } = line;
        let isOff = false;
        let callOff!: (error: Error) => void;
        const calledOff = new Promise<never>((_, reject) => (callOff = reject));
        const stop = () => {
          isOff = true;
          callOff(new app.Cancelled());
        };
        calls.add(stop);
        // Asked when the server takes the call, not when it is made, so a call stopped or a
        // session ended on the way has no effect there.
        const isHeard = () => !isOff && !life.isOver && !!login && server.sessions.has(login.token);
        try {
          // The wrapping tells an empty answer from a refusal: work that gives undefined becomes
          // `{ of: undefined }`, which is truthy, while an unheard call gives false and ends as
          // status 400.
          const taken = server.take(name, () => isHeard() && { of: work(login!) });
          // A stop answers the caller at once. If the server has already done the work, it stays
          // done although the caller gets `Cancelled`.
          const answer = await Promise.race([taken, calledOff]);
          if (answer) return answer.of;
          throw new app.Refusal({ status: 400, data: { success: false } } as never);
        } catch (error) {
          if (error instanceof OneTooMany) throw new app.Refusal({ status: 429, data: {} });
          // Only a cut connection becomes a network failure. `Cancelled` and the refusal above
          // pass through unchanged.
          throw error instanceof CutOff ? app.networkFailure('cut off') : error;
        } finally {
          calls.delete(stop);
        }
      });

    return {
      sendMessage: async ({
        _id,
        rid,
        msg,
        tmid,
      }: {
        _id: string;
        rid: string;
        msg: string;
        tmid?: string;
      }) => {
        const store = ({ id }: Login) => server.store({ _id, rid, msg, tmid, u: { _id: id } });
        const stored = await call('text', store, texts);
        return stored ? { message: payload(stored) } : {};
      },
      get: (_name: string, { roomId, lastUpdate }: { roomId: string; lastUpdate: string }) =>
        call('changes', () => ({
          result: { deleted: changesIn(server, roomId, Date.parse(lastUpdate)).remove },
        })),
      serverTime: () => Date.now(),
      getFiles: (roomId: string) => call('files', () => ({ files: filesIn(server, roomId), total: 0 })),
      getRoomInfo: async (_id: string) => ({ room: { _id, encrypted: false } }),
      onStreamData: () => ({ stop() {} }),
      headersFor: () => ({}),
      getLogin: () => line.login && { userId: line.login.id, authToken: line.login.token },
      takeLogin() {},
      giveUpLogin() {},
      removePushToken: async () => {},
      logout: () => call('logout', ({ token }) => server.sessions.delete(token)),
      abort: () => underWay.forEach((stop) => stop()),
      abortTexts: () => texts.forEach((stop) => stop()),
      disconnect() {},
      stopAsking() {},
    };
  }

  /** What is stored, and nothing when the page ends meanwhile. */
  private async find<Row>(query: (database: Context['database']) => Promise<Row[]>): Promise<Row[]> {
    if (!this.slot || !this.context) return [];
    const { database } = this.context;
    // `close` resolves this, so whoever waits for rows gets an empty list even if the query of an
    // ended page never answers.
    const ended = new Promise<Row[]>((resolve) => (this.tellEnd = () => resolve([])));
    const found = live(this.slot.life, () => query(database)).catch(() => []);
    return Promise.race([found, ended]);
  }

  findUploads = () => this.find((database) => database.get('uploads').query().fetch());

  findTexts = () =>
    this.find((database) =>
      database
        .get('messages')
        .query(Q.where('status', Q.gt(MessageStatus.SENT)))
        .fetch(),
    );

  /** As `UploadProgress.tsx` does while a room is open. */
  async watchUploads() {
    if (!this.isIn || this.isShareWindow) return;
    const { app, awaited, context } = this;
    // Compares objects, not tokens: `connect` makes a new login object each time, so the rooms are
    // looked through again after every resumed connection.
    if (this.login !== this.lookedAs) {
      this.lookedAs = this.login;
      for (const rid of ROOMS) this.start(() => app.endArrived(context!, rid).catch(() => {}));
    }
    for (const row of await this.findUploads()) {
      const { id } = row;
      // Rows that have failed, are being sent or are being checked are passed over. A finished
      // check drops its id, so a row that is still there is checked again on a later call.
      if (row.error || app.isUploadActive(id) || awaited.has(id)) continue;
      awaited.add(id);
      this.start(() => app.failUnlessSent(context!, row).finally(() => awaited.delete(id)));
    }
  }
}

/** Uploads to whichever server the address names. */
export function serveUploads(servers: Server[]) {
  browser.upload = (life, { path, url, headers, fields }) => {
    // The slash keeps one address from matching a longer one: `s1/` doesn't begin `s10/r0`.
    const server = servers.find((each) => url.startsWith(`${each.url}/`))!;
    let cancel!: () => void;
    const cancelled = new Promise<never>((_, reject) => (cancel = () => reject(new Error('Aborted'))));
    // Keeps a cancel that comes when nobody is racing against this promise from counting as an
    // unhandled rejection.
    cancelled.catch(() => {});
    let isOff = false;
    const send = async () => {
      const msg = browser.kept.get(path);
      // An empty file counts as gone too, since its content is the text of the message.
      if (!msg) throw new Error('The file is gone');
      const answer = await server.take('file', () => {
        if (isOff || life.isOver) return undefined;
        if (!server.sessions.has(headers['X-Auth-Token']!)) return undefined;
        const u = { _id: headers['X-User-Id']! };
        // The room is the last part of the address: `r0` for one that ends in `/r0`.
        return server.store({ rid: url.split('/').at(-1)!, msg, tmid: fields.tmid, u });
      });
      // Asked again after the answer: a cancel that comes once the server has stored the file
      // makes the upload fail here, while the message exists there.
      if (isOff || life.isOver) throw new Error('Aborted');
      if (!answer) return { status: 400, body: '{"success":false}' };
      return {
        status: 200,
        body: JSON.stringify({ success: true, ...('_id' in answer && { message: payload(answer) }) }),
      };
    };
    return {
      done: browser.answer(life, () => Promise.race([send(), cancelled])),
      cancel() {
        isOff = true;
        cancel();
      },
    };
  };
}
