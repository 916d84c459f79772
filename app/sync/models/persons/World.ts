import { browser } from '../browser';
import { sleep } from '../clock';
import { device } from './device';
import { Phone } from './Phone';
import { CODE, MARK, markOf, PEOPLE, type Person, Server, URLS } from './Server';

/** What somebody has written. */
export type Thing = {
  kind: 'text' | 'draft';
  name: string;
  person: Person;
  url: string;
  /** Its owner has logged out, or another has come in. */
  isOver?: boolean;
};

/** Until somebody answers what the app asks. */
const PONDERING = 1500;

export const personIn = (text: string | undefined) =>
  text?.match(MARK)?.[0].split('-')[0] as Person | undefined;

export class World {
  readonly servers = URLS.map((url) => new Server(url));
  readonly phone = new Phone(
    (name) => void this.answerSoon(name),
    () => this.look(),
  );
  /** Who has asked last to be let in on each server, and has not gone since. */
  readonly wanted = new Map<string, Person | undefined>();
  readonly things: Thing[] = [];
  /** The passcodes that people have chosen. */
  readonly codes = new Map<Person, Set<string>>(PEOPLE.map((person) => [person, new Set()]));
  /** Whose screen lock is on where. */
  readonly locks = new Map<string, Person>();
  /** Logins that their users have ended themselves. */
  readonly ended: { url: string; token: string }[] = [];
  /** What must never happen, as soon as it has. */
  fault?: { kind: string; detail: string };
  private count = 0;

  constructor() {
    device.onDialog = (press, isQuestion) => void this.readDialog(press, isQuestion);
    device.onCall = ({ url, name, token }) => {
      const { phone } = this;
      // What a logout has left to do; the preferences tell it whether its session has ended.
      const isEnding = /^(login|logout|push\.token|users\.getPreferences)$/.test(name);
      if (!token || !phone.isOn || isEnding) return;
      const { login, server } = phone.state;
      const [caller, insider] = [personIn(token), personIn(login.user.token)];
      if (login.isAuthenticated && server.server === url && caller !== insider)
        this.fail('a call as somebody else', `${name} as ${caller}, and ${insider} is inside`);
    };
  }

  /** Whose link is being followed. */
  linked?: Person;

  private readDialog = async (press: () => void, isQuestion: boolean) => {
    const { life, app } = this.phone;
    const context = app.getContext();
    this.phone.dialogs++;
    await sleep(PONDERING);
    if (life !== this.phone.life || !this.phone.isOn) return;
    this.phone.dialogs--;
    // It goes with the server that it was about, and lets nobody in where somebody is.
    const isAtDoor = context && context === app.getContext() && !this.phone.state.login.isAuthenticated;
    if (isQuestion && this.linked && isAtDoor) this.wanted.set(context.server, this.linked);
    if (isQuestion) this.linked = undefined;
    this.phone.start(press);
  };

  fail = (kind: string, detail: string) => void (this.fault ??= { kind, detail });

  get url() {
    return this.phone.state.server.server;
  }
  get server() {
    return this.servers.find(({ url }) => url === this.url)!;
  }
  get insider() {
    return this.phone.isInside ? personIn(this.phone.state.login.user.token) : undefined;
  }

  add(kind: Thing['kind']): Thing {
    const thing = { kind, person: this.insider!, url: this.url, name: '' };
    thing.name = `${kind} ${++this.count} of ${markOf(thing.person, thing.url)}`;
    this.things.push(thing);
    return thing;
  }

  endThings(url: string, isTheirs: (person: Person) => boolean) {
    for (const thing of this.things) if (thing.url === url && isTheirs(thing.person)) thing.isOver = true;
    const locker = this.locks.get(url);
    if (locker && isTheirs(locker)) this.locks.delete(url);
  }

  private wasIn = '';

  /** Hears of each change in the app. */
  private look() {
    const { login } = this.phone.state;
    // For a moment the store already names the next server.
    const url = this.phone.app.getContext()?.server ?? '';
    const person = url && login.isAuthenticated ? personIn(login.user.token) : undefined;
    const now = person ? `${person} ${url}` : '';
    if (now === this.wasIn) return;
    this.wasIn = now;
    if (!person) return;
    if (personIn(login.user.username) !== person) this.fail('a user with another one’s login', now);
    if (this.wanted.get(url) !== person)
      this.fail('in without wanting to', `${now}, where ${this.wanted.get(url)} wants to be`);
    this.endThings(url, (other) => other !== person);
  }

  private async answerSoon(name: 'locks' | 'choices' | 'questions') {
    const { life } = this.phone;
    await sleep(PONDERING);
    if (life === this.phone.life && this.phone.isOn) this.answer(name);
  }

  answer(name: 'locks' | 'choices' | 'questions') {
    if (name === 'questions') this.enterSecondFactor();
    else if (name === 'choices') this.choosePasscode();
    else this.phone.start(() => this.unlock());
  }

  /** Whoever has the other device with the code reads it there. */
  private enterSecondFactor() {
    const [question] = this.phone.questions;
    this.phone.questions = [];
    this.phone.start(() => question?.submit(CODE));
  }

  /** Who has the device before them. */
  get user() {
    return this.insider ?? this.wanted.get(this.url);
  }

  private choosePasscode() {
    const { phone, user } = this;
    const { choices } = phone;
    const [first] = choices;
    if (!first || !user) return;
    phone.start(async () => {
      const isKnown = !first.isChange || (await this.findCode([user]));
      if (phone.choices !== choices) return;
      phone.choices = [];
      if (!isKnown) return first.cancel();
      const passcode = `${++this.count}`;
      this.codes.get(user)!.add(passcode);
      choices.forEach(({ submit }) => submit(passcode));
    });
  }

  /** Which of some people can open the lock. */
  async findCode(people: readonly Person[]): Promise<Person | undefined> {
    for (const person of people)
      for (const code of this.codes.get(person)!) if (await this.phone.app.isPasscode(code)) return person;
    return undefined;
  }

  /** One passcode locks the chats of all: whoever has theirs behind it too is told by those who chose it. */
  async learnCode(person: Person) {
    for (const code of [...this.codes.values()].flatMap((known) => [...known]))
      if (await this.phone.app.isPasscode(code)) this.codes.get(person)!.add(code);
  }

  /** Who is logged in, by what is stored. */
  findLogins(): { url: string; person: Person }[] {
    return URLS.flatMap((url) => {
      const login = browser.secrets.get(`ZN_LOGIN_KEY-${url}`);
      const person = personIn(login);
      return person ? { url, person } : [];
    });
  }

  /** Whoever has a login here can be asked for the passcode. */
  private async unlock() {
    const { phone } = this;
    const { locks } = phone;
    if (!locks.length) return;
    const people = [this.user, ...this.findLogins().map(({ person }) => person)].filter((each) => !!each);
    const opener = await this.findCode(people);
    if (phone.locks !== locks) return;
    if (!opener) {
      this.fail('locked by a code that nobody here knows', `${this.url}, with logins of ${people}`);
      return;
    }
    phone.locks = [];
    locks.forEach(({ submit }) => submit(false));
    if (this.user) await this.learnCode(this.user);
  }
}
