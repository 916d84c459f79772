/*
 * Plays a chat server in memory, over HTTP through `answer` and over the socket through `hear`.
 * Both look up the caller in `logins`: signing in adds a token there, and logging out or
 * `endSessions` removes it, after which either channel refuses that token. Replies about a person
 * are built from that person's mark, so data that turns up with somebody else can be traced to its
 * owner by text alone.
 */
import { parse, stringify } from '@/client/ejson';

import { START } from '../clock';
import { Server as Line } from '../ways/Server';

export const URLS = ['https://own.test', 'https://other.test'] as const;
export const PEOPLE = ['ann', 'bob', 'cho'] as const;
export type Person = (typeof PEOPLE)[number];

/** One of them runs the other way than the device's, and one has never been chosen. */
export const LANGUAGES: Partial<Record<Person, string>> = { ann: 'ar', bob: 'de' };

/** Each way of proving to be somebody; all but the password are of this model's making. */
export const CODE = '123456';

/** Whatever is somebody's on a server bears this. */
export const markOf = (person: string, url: string) => `${person}-at-${new URL(url).hostname.split('.')[0]}`;
/**
 * Finds marks such as `ann-at-own`. The host part must stay in step with `URLS`, since `markOf`
 * takes the first label of the host name. With the `g` flag `match` gives whole marks without
 * groups, while `test` or `exec` would remember their position between calls.
 */
export const MARK = new RegExp(`(${PEOPLE.join('|')})-at-(own|other)`, 'g');

/** Ids are the servers' own: both know the same ones, of different people. */
const idOf = (person: Person, url: string) =>
  `user${(PEOPLE.indexOf(person) + URLS.indexOf(url as never)) % PEOPLE.length}`;

/**
 * One id for everybody on both servers, so what is stored under it collides unless the app keeps
 * people and servers apart.
 */
export const ROOM = 'general-room';

type Body = Record<string, unknown>;
type Reply = { status: number; body: unknown };
export type Request = { method: string; path: string; token?: string; body: Body };
type Session = { person: Person };

const refuse = (status: number, body: Body): Reply => ({ status, body: { success: false, ...body } });
const UNAUTHORIZED = {
  status: 401,
  body: { status: 'error', error: 'Unauthorized', message: 'Unauthorized' },
};
const LOGGED_OUT = {
  error: 403,
  reason: "You've been logged out by the server. Please log in again.",
  message: 'Logged out',
};
/**
 * The HTTP form of the same refusal: status 401, with the socket error's reason as its message.
 */
const AGAIN = { status: 401, body: { status: 'error', error: 403, message: LOGGED_OUT.reason } };

/** One server, where three people have an account each. */
export class Server extends Line {
  /**
   * By token. One person may hold several at once, because a new login leaves the older ones
   * valid.
   */
  readonly logins = new Map<string, Session>();
  /** Who is told of news on which device. */
  readonly pushed = new Map<string, Person>();
  readonly settings: Body = { Accounts_ShowFormLogin: true, Force_Screen_Lock: false, Site_Name: 'Model' };
  /** Those whose password is not enough. */
  readonly careful = new Set<Person>();
  readonly texts: { msg: string; person: Person }[] = [];
  /** Tokens of other services, and of links. */
  readonly vouched = new Map<string, Person>();
  /** Whose second factor was asked for last. */
  asked?: Person;
  private issued = 0;

  constructor(url: string) {
    super(url, () => {});
  }

  /**
   * A missing token becomes the text "undefined", which no issued token equals, so the result is
   * undefined.
   */
  personOf = (token: unknown) => this.logins.get(String(token))?.person;

  issue(person: Person): string {
    // The counter keeps tokens unique and the mark names the owner: the first may be `token 1 of
    // ann-at-own`, from which `personIn` reads `ann`.
    const token = `token ${++this.issued} of ${markOf(person, this.url)}`;
    this.logins.set(token, { person });
    return token;
  }

  /** As after a new password on another device. */
  endSessions(person: Person) {
    // Deleting the current entry while walking a Map is allowed. `pushed` stays as it is, so news
    // may still be registered for a person without a session.
    for (const [token, session] of this.logins) if (session.person === person) this.logins.delete(token);
  }

  private describe(person: Person) {
    const mark = markOf(person, this.url);
    return {
      _id: idOf(person, this.url),
      username: mark,
      name: mark,
      roles: ['user'],
      status: 'online',
      language: LANGUAGES[person],
    };
  }

  /**
   * The full mark is the user name, so `bob-at-other` is unknown on the first server.
   */
  private findByName = (name: unknown) => PEOPLE.find((person) => markOf(person, this.url) === name);

  /**
   * Tries a resumed token first, then a credential token or a name with its password, and last the
   * second factor. A new token is issued when all of that has passed.
   */
  private signIn(body: Body): Reply {
    const person = this.personOf(body.resume);
    // Resuming gives back the same token instead of issuing another.
    if (person) return this.welcome(person, String(body.resume));
    if (body.resume) return AGAIN;
    // With a second factor the login lies inside `totp`, next to its code; otherwise the body
    // itself is the login. `Object(undefined)` is an empty object, so the defaults apply when
    // `totp` is absent.
    const { login = body, code = body.code } = Object(body.totp) as { login?: Body; code?: unknown };
    const { credentialToken } = Object(login.oauth) as { credentialToken?: string };
    const found = this.vouched.get(credentialToken ?? '') ?? this.findByName(login.user);
    if (!found || (!credentialToken && login.password !== `password of ${markOf(found, this.url)}`))
      return UNAUTHORIZED;
    // Comes after the password check, so a wrong password never reveals that a code is needed. A
    // missing code counts as a wrong one, and the app has to send the login again together with
    // the code.
    if (this.careful.has(found) && code !== CODE) {
      this.asked = found;
      const details = { method: 'totp' };
      return { status: 401, body: { status: 'error', error: 'totp-required', details } };
    }
    return this.welcome(found, this.issue(found));
  }

  private welcome(person: Person, authToken: string): Reply {
    // Ids overlap between servers: bob on the first is (1 + 0) % 3 and ann on the second (0 + 1) %
    // 3, both `user1`.
    const data = { userId: idOf(person, this.url), authToken, me: this.describe(person) };
    return { status: 200, body: { status: 'success', data } };
  }

  private room(person: Person) {
    // A fixed time, so the room looks the same whenever it is fetched.
    const at = new Date(START).toISOString();
    const about = { t: 'c', name: `room of ${markOf(person, this.url)}` };
    const lastMessage = {
      ...{ _id: 'last', rid: ROOM, msg: `secret of ${markOf(person, this.url)}`, ts: at, _updatedAt: at },
      u: this.describe(person),
    };
    return {
      room: { _id: ROOM, ...about, lastMessage, _updatedAt: at },
      subscription: {
        ...{ _id: 'member', rid: ROOM, ...about, open: true, unread: 0, alert: false, ts: at, ls: at },
        u: this.describe(person),
        _updatedAt: at,
      },
    };
  }

  /** What needs no login. */
  private answerAnybody({ method, path, body }: Request): Reply | undefined {
    const ok = (reply: Body = {}) => ({ status: 200, body: { success: true, ...reply } });
    // The query is cut off before matching, so parameters don't affect which case is chosen.
    const [name] = path.split('?');
    switch (`${method} ${name}`) {
      case 'GET /api/info':
        return ok({ version: '4.1.0' });
      case 'GET /api/v1/settings.oauth':
        return ok({ services: [] });
      case 'GET /api/v1/settings.public':
        return ok({ settings: Object.entries(this.settings).map(([_id, value]) => ({ _id, value })) });
      case 'POST /api/v1/login':
        return this.signIn(body);
      case 'POST /api/v1/mobile.login': {
        // Here the bare name, such as `ann`, serves as the phone number, not the mark.
        const person = PEOPLE.find((each) => each === body.mobile);
        return person && body.code === CODE ? ok({ authToken: this.issue(person) }) : refuse(400, {});
      }
      case 'POST /api/v1/users.registerByMobile':
        return ok({ user: { username: body.name } });
      case 'POST /api/v1/mobile.token': {
        const person = PEOPLE.find((each) => each === body.token);
        return person ? ok({ authToken: this.issue(person), me: this.describe(person) }) : refuse(400, {});
      }
    }
    // Tells `answer` that the path is none of these and that a token is needed.
    return undefined;
  }

  answer(request: Request): Reply {
    const { method, path, token, body } = request;
    // Goes before the token check, so that somebody with an ended session can still log in.
    const open = this.answerAnybody(request);
    if (open) return open;
    const person = this.personOf(token);
    if (!person) return AGAIN;
    const ok = (reply: Body = {}) => ({ status: 200, body: { success: true, ...reply } });
    const [name] = path.split('?');
    switch (`${method} ${name}`) {
      case 'POST /api/v1/logout':
        this.logins.delete(token!);
        return ok();
      case 'POST /api/v1/push.token':
        // Keyed by the device's token: when another person registers the same device, they take
        // the place of the one before.
        this.pushed.set(String(body.value), person);
        return ok();
      case 'DELETE /api/v1/push.token':
        this.pushed.delete(String(body.token));
        return ok();
      case 'GET /api/v1/subscriptions.get':
        return ok({ update: [this.room(person).subscription], remove: [] });
      case 'GET /api/v1/rooms.get':
        return ok({ update: [this.room(person).room], remove: [] });
      case 'POST /api/v1/chat.sendMessage': {
        const message = body.message as { _id: string; msg: string };
        this.texts.push({ msg: message.msg, person });
        // Spreading the message keeps the id that the app chose, while time and author come from
        // the server.
        const at = new Date().toISOString();
        return ok({ message: { ...message, ts: at, _updatedAt: at, u: this.describe(person) } });
      }
    }
    // Any other call with a valid token succeeds with nothing in it. The one reply has the empty
    // lists of several calls side by side.
    return ok({
      update: [],
      remove: [],
      result: [],
      roles: [],
      emojis: { update: [], remove: [] },
      commands: [],
    });
  }

  /** A method or subscription over the socket. Answers nothing where there is nothing to say. */
  hear(frame: string): object | undefined {
    const { msg, id, method, params } = parse(frame) as {
      msg: string;
      id: string;
      method?: string;
      params?: Body[];
    };
    if (msg === 'connect') return { msg: 'connected', session: 'model' };
    if (msg === 'ping') return { msg: 'pong' };
    if (msg === 'sub') return { msg: 'ready', subs: [id] };
    if (msg !== 'method') return undefined;
    // Methods other than login get an empty result, whether or not the socket has logged in.
    if (method !== 'login') return { msg: 'result', id, result: null };
    const token = params?.[0]?.resume;
    const person = this.personOf(token);
    // The socket accepts nothing but a token from `logins`; a login without `resume` ends here
    // too. The `id` goes back with the answer so that the app can match it to its call.
    if (!person) return { msg: 'result', id, error: LOGGED_OUT };
    return { msg: 'result', id, result: { id: idOf(person, this.url), token } };
  }

  say = (answer: object) => stringify(answer);
}
