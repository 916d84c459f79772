import type { Chance, Step } from '../chance';
import { jump, pass, sleep } from '../clock';
import { MISHAPS, type Mishap } from '../ways/Server';
import { cutOff } from './device';
import { CODE, markOf, PEOPLE, type Person, ROOM, URLS } from './Server';
import type { World } from './World';

const HOUR = 3_600_000;
/** For a page of another service. */
const SIGNING_IN = 3000;

type Way = (world: World, person: Person) => unknown;

/** How somebody asks to be let in, as the screens have it. */
const WAYS: Record<string, Way> = {
  password({ phone: { app }, url }, person) {
    const user = markOf(person, url);
    app.logIn(app.wantLogin(), app.loginRequest({ user, password: `password of ${user}` }));
  },

  /** To a number that is the person's own. */
  sms: ({ phone: { app } }, person) =>
    app.logIn(app.wantLogin(), app.loginRequest({ mobile: person, code: CODE })),

  carrier: ({ phone: { app } }, person) => app.logIn(app.wantLogin(), app.registerRequest(person)),

  async registration({ phone: { app }, url }, person) {
    const user = markOf(person, url);
    const password = `password of ${user}`;
    const wish = app.wantLogin();
    const { client } = app.getContext()!;
    const reply = await client
      .register({ name: user, pass: password, mobile: person, code: CODE })
      .catch(() => {});
    if (reply) app.logIn(wish, app.loginRequest({ user: reply.user.username, password }));
  },

  /** On another service's page, which takes its time. The answer may find the app started anew. */
  async web({ phone, server, url }, person) {
    const { app, life } = phone;
    const credentialToken = `${url} ${Date.now()}`;
    await app.expectAnswer(app.wantLogin(), { server: url, credentialToken });
    void sleep(SIGNING_IN).then(() => {
      server.vouched.set(credentialToken, person);
      if (life === phone.life)
        return phone.start(() => phone.app.finishOAuth(credentialToken, 'secret', true));
      const params = { type: 'oauth', credentialToken, credentialSecret: 'secret' };
      phone.dispatch(phone.app.deepLinkingOpen(params as never));
    });
  },
};

/** The server starts anew: whoever comes back finds out what has changed. */
export function restartServers({ servers }: World) {
  cutOff();
  for (const server of servers) server.isUp = true;
}

/** What the user does who has the app before them. */
const DEEDS: Record<string, (world: World, ...values: string[]) => unknown> = {
  login(world, person, way) {
    const { phone, url, wanted } = world;
    if (!phone.isAtForm || !phone.isOutside || phone.state.login.isFetching) return;
    wanted.set(url, person as Person);
    phone.start(() => WAYS[way!]!(world, person as Person));
  },

  /** With a token for one who isn't logged in there. */
  link(world, person) {
    const { phone, servers } = world;
    const { hostname: host } = new URL(URLS[0]);
    if (world.findLogins().some(({ url }) => url === URLS[0])) return;
    world.linked = person as Person;
    const params = { type: 'auth', host, token: servers[0]!.issue(person as Person) };
    phone.dispatch(phone.app.deepLinkingOpen(params as never));
  },

  /** The user leaves the form. */
  giveUp({ phone, url, wanted }) {
    if (!phone.isOutside || !phone.isAtForm) return;
    wanted.delete(url);
    phone.start(phone.app.giveUpLogin);
  },

  logout(world) {
    const { phone, url, wanted, insider } = world;
    if (!insider) return;
    const { token } = phone.state.login.user;
    world.ended.push({ url, token: token! });
    wanted.delete(url);
    world.endThings(url, () => true);
    phone.dispatch(phone.app.logout());
    // Until the app has noted it.
    return pass(10);
  },

  add({ phone, insider, url }) {
    if (!insider) return;
    const { app } = phone;
    phone.dispatch(app.serverInitAdd(url));
    phone.dispatch(app.appStart({ root: app.ROOT_NEW_SERVER }));
    phone.dispatch(app.serverRequest(URLS.find((each) => each !== url)!));
  },

  /** The cross of the screen that adds a workspace. */
  back({ phone, url, wanted }) {
    const { app, server } = phone.state;
    if (app.root !== phone.app.ROOT_NEW_SERVER || !server.previousServer) return;
    if (phone.isAtForm) wanted.delete(url);
    phone.start(phone.app.giveUpLogin);
    phone.dispatch(phone.app.appStart({ root: phone.app.ROOT_LOADING }));
    phone.dispatch(phone.app.selectServerRequest(server.previousServer));
  },

  /** To the other workspace where somebody is logged in, as by a link to it. */
  switch(world) {
    const { phone, insider, url } = world;
    const next = world.findLogins().find((login) => login.url !== url);
    if (!insider || !next) return;
    phone.dispatch(phone.app.appStart({ root: phone.app.ROOT_LOADING }));
    phone.dispatch(phone.app.selectServerRequest(next.url));
  },

  /** As `ScreenLockConfigView.tsx`. */
  async lock(world) {
    const { phone, insider, url } = world;
    if (!insider) return;
    const { app } = phone;
    // The screen has it before the user can press anything.
    const record = await app.findServerRecord(url);
    if (!record || world.insider !== insider) return;
    phone.start(async () => {
      const isChosen = await app.checkHasPasscode({ force: false, serverRecord: record }).then(
        () => true,
        () => false,
      );
      if (!isChosen || world.url !== url || world.insider !== insider) return;
      await app.saveScreenLock(record, { autoLock: true, autoLockTime: 300 });
      if (!record.autoLock || world.insider !== insider) return;
      world.locks.set(url, insider);
      await world.learnCode(insider);
    });
  },

  change({ phone, insider }) {
    if (insider) phone.start(() => phone.app.changePasscode().catch(() => {}));
  },

  text(world) {
    if (!world.insider) return;
    const { phone } = world;
    const context = phone.app.getContext()!;
    const { name: msg } = world.add('text');
    phone.start(() => phone.app.sendMessage(context, { rid: ROOM, msg }));
  },

  draft(world) {
    if (!world.insider) return;
    const { phone } = world;
    const { database } = phone.app.getContext()!;
    phone.start(async () => {
      const [room] = await database.get('subscriptions').query().fetch();
      if (!room || !world.insider) return;
      for (const thing of world.things)
        if (thing.kind === 'draft' && thing.url === world.url) thing.isOver = true;
      const { name } = world.add('draft');
      await database.write(() => room.update((row) => void (row.draftMessage = name)));
    });
  },

  /** It stands in the preview until the user does anything else. */
  file({ insider, phone, url }) {
    if (insider) phone.start(() => phone.choose(`file of ${markOf(insider, url)}`));
  },
};

const EVENTS: Record<string, (world: World, ...values: string[]) => unknown> = {
  restart({ phone }) {
    phone.close();
    phone.open();
  },
  async leave({ phone }, hours) {
    phone.dispatch({ type: phone.app.APP_STATE.BACKGROUND } as never);
    await pass(1000);
    jump(Number(hours) * HOUR);
    phone.dispatch({ type: phone.app.APP_STATE.FOREGROUND } as never);
  },
  cut: () => cutOff(),
  restore: ({ servers }) => servers.forEach((server) => void (server.isUp = true)),
  /** The server ends somebody's sessions. */
  end(world, person) {
    for (const server of world.servers) server.endSessions(person as Person);
    restartServers(world);
  },
  careful: ({ servers }, person) => servers.forEach(({ careful }) => careful.add(person as Person)),
  force(world) {
    world.servers[0]!.settings.Force_Screen_Lock = true;
    restartServers(world);
  },
  fail: ({ servers }, call, mishap) =>
    servers.forEach(({ mishaps }) => mishaps.push({ call: call!, mishap: mishap as Mishap })),
  wait: (_, time) => pass(Number(time)),
};

export async function take(world: World, [name, ...values]: Step) {
  const event = EVENTS[name];
  if (event) return event(world, ...values);
  if (!world.phone.isFree) return;
  world.phone.closePreview();
  await DEEDS[name]!(world, ...values);
}

const CALLS = [
  'login',
  'login',
  'login',
  'mobile.login',
  'mobile.token',
  'users.registerByMobile',
  'logout',
  'push.token',
  'subscriptions.get',
  'chat.sendMessage',
  'settings.public',
];

/** What takes longer than other things, and what takes no time. */
const LONG = ['end', 'force', 'logout', 'restore'];
const INSTANT = ['careful', 'cut', 'draft', 'file', 'giveUp', 'text'];

/** Each sequence has a few of all that can happen, and those often: what is rare alone is then met together. */
export function generate({ below, pick }: Chance): { steps: Step[] } {
  const all = Object.keys({ ...DEEDS, ...EVENTS }).filter((name) => !['fail', 'wait'].includes(name));
  const rare = all.filter(() => below(3) === 0);
  const ends = pick([['logout'], ['end'], ['logout', 'end']]);
  const names = ['login', ...ends, ...rare];
  if (rare.includes('cut')) names.push('restore', 'restore');
  const people = below(2) ? PEOPLE : PEOPLE.slice(0, 2);

  const makeStep = (name: string): Step => {
    if (name === 'login') return [name, pick(people), pick(['password', 'password', ...Object.keys(WAYS)])];
    if (['end', 'careful', 'link'].includes(name)) return [name, pick(people)];
    if (name === 'leave') return [name, pick(['0.01', '1', '10'])];
    return [name];
  };
  /** Mostly as long as it takes. */
  const wait = (name: string): Step[] => {
    if (!INSTANT.includes(name) && below(3)) return [['wait', LONG.includes(name) ? '12000' : '4000']];
    return below(3) ? [['wait', pick(['15', '25', '35', '50', '100', '400', '1500', '70000'])]] : [];
  };
  const makePart = (): Step[] => {
    const name = pick(names);
    const fails: Step[] = below(4) ? [] : [['fail', pick(CALLS), pick(MISHAPS)]];
    const part = [...fails, makeStep(name), ...wait(name)];
    // Nobody can do much before somebody is inside.
    return name === 'login' || below(2) ? part : [makeStep('login'), ['wait', '4000'], ...part];
  };
  return { steps: Array.from({ length: 3 + below(9) }, makePart).flat() };
}
