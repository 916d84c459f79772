import { browser, readRows } from '../browser';
import type { Failure } from '../chance';
import { pass } from '../clock';
import { device } from './device';
import { LANGUAGES, MARK, markOf, URLS } from './Server';
import { restartServers, take } from './steps';
import { personIn, type World } from './World';

type Found = Failure | undefined;

/** Whoever wants in is let in, or else anybody. */
async function enter(world: World): Promise<boolean> {
  const { phone, wanted } = world;
  for (let round = 0; round < 12; round++) {
    await pass(15_000);
    if (world.insider && phone.isFree && phone.state.login.isAuthenticated) return true;
    for (const name of ['locks', 'choices', 'questions'] as const) if (phone[name].length) world.answer(name);
    // An address that couldn't be reached.
    if (phone.isOutside && !phone.isAtForm && !phone.state.server.connecting) await take(world, ['back']);
    if (phone.isAtForm) await take(world, ['login', wanted.get(world.url) ?? 'ann', 'password']);
  }
  return false;
}

/** All calls succeed, and somebody uses the app. */
export async function calmDown(world: World): Promise<Found> {
  const { phone, servers } = world;
  for (const server of servers) {
    server.mishaps.length = 0;
    server.isUp = true;
  }
  if (await enter(world)) {
    // What a logout has left to do waits for the next connection.
    restartServers(world);
    await pass(30_000);
    // So does the news that the session has ended.
    if (world.insider || (await enter(world))) return undefined;
  }
  const { app, login, server } = phone.state;
  const { locks, choices, questions, isAtForm } = phone;
  const open = { locks: locks.length, choices: choices.length, questions: questions.length, isAtForm };
  return {
    kind: 'nobody can get in',
    detail: JSON.stringify({
      app,
      isFetching: login.isFetching,
      user: login.user,
      server,
      open,
      errors: [...browser.errors],
    }),
  };
}

/** All that the device keeps, with where. */
async function readDevice() {
  const pairs = (place: string, map: Map<string, string>) =>
    [...map].map(([key, value]) => ({ place: `${place} ${key}`, row: `${key} ${value}` }));
  return [
    ...(await readRows()),
    ...pairs('secret', browser.secrets),
    ...pairs('note', browser.notes),
    ...pairs('file', browser.kept),
    ...pairs('setting', device.settings),
  ];
}

/** Nobody's things are on the device but those of whoever is logged in, or was until the server ended that. */
async function checkForeign(world: World): Promise<Found> {
  const logins = world.findLogins().map(({ person, url }) => markOf(person, url));
  // Whose session the server has ended may come back.
  const left = URLS.flatMap((url) => {
    const person = world.wanted.get(url);
    return person ? [markOf(person, url)] : [];
  });
  for (const { place, row } of await readDevice()) {
    for (const [mark] of row.matchAll(MARK)) {
      if (logins.includes(mark)) continue;
      const isLeft = left.includes(mark) && !/(token|secret) \d*\s*of/.test(row);
      // Who was here last is offered with the address.
      if (!isLeft && !place.includes('servers_history'))
        return {
          kind: `left of somebody else: ${place.replace(/[/ ]\S*\d\S*$/, '')}`,
          detail: `${mark} in ${place}: ${row}`,
        };
    }
  }
  return undefined;
}

/** What was written has arrived once, from its writer, or is still there for them. */
async function checkThings(world: World): Promise<Found> {
  const { phone, servers, things } = world;
  for (const { texts, url } of servers)
    for (const { msg, person } of texts)
      if (personIn(msg) !== person || !msg.includes(markOf(person, url)))
        return { kind: 'sent as somebody else', detail: `${msg} by ${person} on ${url}` };
  const rows = (await readRows()).map(({ row }) => row);
  for (const { isOver, kind, name, url } of things) {
    const hasArrived = servers.some(({ texts }) => texts.some(({ msg }) => msg === name));
    const isHere = rows.some((row) => row.includes(name));
    if (!isOver && !hasArrived && !isHere)
      return {
        kind: `${kind} lost`,
        detail: `${name} on ${url}, with ${phone.state.login.user.username} inside`,
      };
  }
  return undefined;
}

/** The app speaks the language of whoever is inside. Where they have none it may be that of another of their accounts here. */
async function checkLanguage(world: World): Promise<Found> {
  const { insider, phone } = world;
  const { deviceLanguage, i18n, isRTL } = phone.app;
  const others = world.findLogins().map(({ person }) => LANGUAGES[person]);
  const own = insider && LANGUAGES[insider];
  const detail = `${i18n.locale} for ${insider ?? 'nobody'}`;
  if (!(own ? [own] : [deviceLanguage, ...others]).includes(i18n.locale))
    return { kind: 'another one’s language', detail };
  return device.isTurned === isRTL(i18n.locale) ? undefined : { kind: 'half turned round', detail };
}

/** Whoever chose a lock has it, and can open it. */
async function checkLock(world: World): Promise<Found> {
  const { insider, locks, phone, url } = world;
  const record = await phone.app.findServerRecord(url);
  const isWanted = locks.get(url) === insider || world.server.settings.Force_Screen_Lock === true;
  const has = `${insider} on ${url}`;
  if (isWanted && !record?.autoLock) return { kind: 'the lock is lost', detail: has };
  if (isWanted && !(await phone.app.hasPasscode())) return { kind: 'a lock without a passcode', detail: has };
  if (!isWanted && record?.autoLock) return { kind: 'somebody else’s lock', detail: has };
  await take(world, ['leave', '10']);
  await pass(500);
  if (phone.isLocked !== isWanted)
    return { kind: isWanted ? 'not locked' : 'locked', detail: `after hours, ${has}` };
  return (await enter(world)) ? undefined : { kind: 'nobody gets past the lock', detail: has };
}

/** Nothing stays of those who log out. */
async function checkLogout(world: World): Promise<Found> {
  const { ended, phone, servers } = world;
  for (let round = 0; round < 4 && world.findLogins().length; round++) {
    if (!world.insider) {
      // Only the operator's server is entered by itself.
      const next = world.findLogins()[0]!.url;
      phone.dispatch(phone.app.selectServerRequest(next));
      await enter(world);
    }
    await take(world, ['logout']);
    await pass(20_000);
  }
  const left = world.findLogins();
  if (left.length) return { kind: 'can’t log out', detail: JSON.stringify(left) };
  restartServers(world);
  await pass(60_000);
  for (const { url, logins, pushed } of servers) {
    const session = ended.find((each) => each.url === url && logins.has(each.token));
    if (session) return { kind: 'a session outlives its logout', detail: session.token };
    const reached = pushed.get(`device ${device.pushToken}`);
    if (reached) return { kind: 'notifications after the logout', detail: `${reached} on ${url}` };
  }
  // It stays with the lock of one whose session the server has ended.
  const records = await Promise.all(URLS.map(phone.app.findServerRecord));
  const isAwaited = records.some((record) => record?.autoLock);
  if (browser.secrets.has('kPasscode') && !isAwaited)
    return { kind: 'a passcode without a login', detail: '' };
  return checkForeign(world);
}

/** Answers the first thing that is not as it should be. */
export async function check(world: World): Promise<Found> {
  if (world.fault) return world.fault;
  const checks = [checkForeign, checkThings, checkLanguage, checkLock, checkLogout, checkLanguage];
  for (const each of checks) {
    const found = await each(world);
    // What must never happen is the cause of what comes after it.
    if (world.fault ?? found) return world.fault ?? found;
  }
  return undefined;
}
