/** @jest-environment node */
import { WebSocket } from 'ws';

import { AppEventEmitter, type TwoFactorRequest } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { startServer, type RunningServer } from '../../server';
import { type ChatClient, type ChatClientOptions, createChatClient } from './ChatClient';
import { installTestNetwork } from './testNetwork';

/**
 * The params are an object for REST and a list for a server method, hence the any.
 */
type LoggedCall = { call: string; params: any; headers: Record<string, string>; user: string | null };

// Short enough to see several rounds, long enough for a busy machine.
const timings = { ping: 200, check: 50, limit: 1000, retry: 200 };
const DEMO = { user: 'demo', password: 'halvora-demo' };

/**
 * Every socket the client opens lands in this array, failed attempts included: its length counts
 * attempts, openSockets what is still up.
 */
const { sockets } = installTestNetwork();
const openSockets = () => sockets.filter(({ readyState }) => readyState === WebSocket.OPEN);

let server: RunningServer;
const clients: ChatClient[] = [];

/**
 * The default for the last parameter is evaluated at each call, so it is the server of the running
 * test.
 */
async function control(method: string, path: string, body?: object, { url } = server) {
  const response = await fetch(`${url}/_control/${path}`, { method, body: body && JSON.stringify(body) });
  return response.json();
}

/**
 * Rules for the same call are used up in the order they were added, one call each unless times
 * says otherwise. After that the server answers by itself again.
 */
const setRule = (rule: object) => control('POST', 'rules', { rules: [rule] });
const disturb = (action: string) => control('POST', 'sockets', { action });
const readLog = (of = server): Promise<LoggedCall[]> => control('GET', 'log', undefined, of);
const logged = async (call: string) => (await readLog()).filter((each) => each.call === call);

/**
 * Polls 300 times with 10 ms between, so for at least three seconds before it throws. The
 * condition may be async, and any truthy value will do, such as a count.
 */
async function until(isTrue: () => unknown) {
  for (let tries = 0; tries < 300; tries++) {
    if (await isTrue()) return;
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  throw new Error('It never came true');
}

/**
 * Options are spread only one level deep: timings given by a test replace the whole object, so a
 * test that changes one value has to spread the shared ones into it.
 */
function create(options: Partial<ChatClientOptions> = {}) {
  const environment = { settings: () => ({}), version: () => '3.18.2', user: () => ({}) };
  const client = createChatClient({ server: server.url, environment, timings, ...options });
  clients.push(client);
  return client;
}

async function signIn(options?: Partial<ChatClientOptions>) {
  const client = create(options);
  client.connect();
  const user = await client.loginWithPassword(DEMO);
  return { client, user };
}

/** Takes the place of the prompt; answers what it was asked. */
function answerPrompts(answer: (request: TwoFactorRequest) => void) {
  // Returned at once and filled later. The entry is made before the answer, so it is there even if
  // the answer waits or cancels.
  const asked: Pick<TwoFactorRequest, 'method' | 'invalid'>[] = [];
  AppEventEmitter.on('TWO_FACTOR', (request) => {
    asked.push({ method: request.method, invalid: request.invalid });
    answer(request);
  });
  return asked;
}

const refusal = (errorType: string) => ({
  status: 400,
  body: { success: false, errorType, details: { method: 'totp' } },
});

beforeEach(async () => {
  server = await startServer({ control: true });
});

afterEach(async () => {
  // Clients go first, since one still running would try to connect again when its server stops.
  // The lists are emptied in place because the helpers hold these very arrays.
  for (const client of clients.splice(0)) client.disconnect();
  sockets.splice(0);
  // Handlers left over from answerPrompts would answer the prompts of the next test too.
  AppEventEmitter.all.clear();
  await server.stop();
});

describe('the connection', () => {
  it('logs in over REST, then on the socket with the token from there', async () => {
    const { user } = await signIn();

    expect(user).toMatchObject({ username: 'demo', isFromWebView: false, showMessageInMainThread: true });
    const log = await readLog();
    expect(log.map(({ call }) => call)).toEqual(['POST login', 'method login']);
    expect(log[1]!.params).toEqual([{ resume: user.token }]);
  });

  it('notices a gap that it has outlived, and tells it from a slow call', async () => {
    // With a regular ping only every 60 s, the pong must come from the failed call. The check of 5
    // s outlasts the pause below, so the paused socket isn't taken for dead.
    const { client } = await signIn({ timings: { ...timings, ping: 60_000, check: 5000 } });
    const back = jest.fn();
    client.onStreamData('back', back);
    const failACall = async () => {
      await setRule({ call: 'POST slow', delay: 500 });
      await expect(client.post('slow', {}, 20)).rejects.toMatchObject({ textKey: 'Answer_missing' });
    };
    const pong = new Promise((resolve) => client.onStreamData('pong', resolve));
    await failACall();
    await pong;
    expect(back).not.toHaveBeenCalled();

    const [socket] = openSockets();
    socket!.pause();
    await failACall();
    // The line stands still for over 1.1 s. That counts as missed time, so "back" is heard, yet
    // the socket must still be the same one.
    await new Promise((resolve) => setTimeout(resolve, 1100));
    socket!.resume();
    await until(() => back.mock.calls.length);
    expect(openSockets()).toEqual([socket]);
  });

  it('finds a dead line as soon as a call waits on it, and leaves one that is merely slow', async () => {
    // The slow call takes 700 ms, more than patience and check together (50 + 300). A client that
    // judged by the late answer alone would drop the line; the pong has to keep it.
    const { client } = await signIn({ timings: { ...timings, ping: 60_000, check: 300, patience: 50 } });
    const back = jest.fn();
    client.onStreamData('back', back);
    const isHeard = new Promise((resolve) => client.onStreamData('pong', resolve));
    await setRule({ call: 'POST slow', delay: 700 });
    await client.post('slow').catch(() => {});
    await isHeard;
    expect(back).not.toHaveBeenCalled();
    expect(sockets).toHaveLength(1);

    sockets[0]!.pause();
    // The expectation is attached before the wait, as the call may be rejected while until is
    // still polling and would then count as unhandled.
    const isLost = expect(client.methodCall('UserPresence:online')).rejects.toThrow('connection closed');
    await until(() => sockets.length > 1);
    await isLost;
  });

  it('takes a full line, on which the answer waits behind others, for neither dead nor cut', async () => {
    const { client } = await signIn({ timings: { ...timings, ping: 60_000, check: 1000 } });
    const back = jest.fn();
    client.onStreamData('back', back);
    const [socket] = openSockets();
    socket!.pause();
    client.checkAndReopen();
    // Messages go straight to the client's handlers, so it hears something every 50 ms while the
    // real pong is stuck behind the pause. This lasts 2 s, twice the check of 1 s: silence that
    // long would condemn the line, traffic must not.
    const others = setInterval(() => socket!.emit('message', Buffer.from('{"msg":"updated"}'), false), 50);
    await new Promise((resolve) => setTimeout(resolve, 2000));
    const isHeard = new Promise((resolve) => client.onStreamData('pong', resolve));
    socket!.resume();
    await isHeard;
    clearInterval(others);
    expect(back).not.toHaveBeenCalled();
    expect(openSockets()).toEqual([socket]);
  });

  it('renews login and subscriptions after a cut, and fails what waited for an answer', async () => {
    const { client, user } = await signIn();
    const heard: any[] = [];
    client.onStreamData('stream-notify-user', (message) => heard.push(message));
    const subscriptions = await client.subscribeNotifyUser();
    expect(subscriptions).toHaveLength(9);
    // One of the nine is given back, so eight are expected after the cut.
    await subscriptions[0]!.unsubscribe();
    await setRule({ call: 'method UserPresence:away', delay: 60_000 });
    const waiting = client.methodCall('UserPresence:away');
    // The cut must come after the server has the call; an unsent one would go out on the next
    // connection instead of failing.
    await until(async () => (await logged('method UserPresence:away')).length);

    // Cleared so that the log shows only the new connection, and its order: the login first, the
    // call made meanwhile last.
    await control('DELETE', 'log');
    const isBack = new Promise((resolve) => client.onStreamData('login', resolve));
    await disturb('close');
    await expect(waiting).rejects.toThrow('connection closed');
    // Made without a connection, this call waits for the next one and must follow its login, which
    // the user in its log entry proves.
    const unsent = client.methodCall('UserPresence:online');
    await isBack;
    await unsent;

    const log = await readLog();
    expect(log[0]).toMatchObject({ call: 'method login', params: [{ resume: user.token }] });
    expect(log.filter(({ call }) => call === 'sub stream-notify-user')).toHaveLength(8);
    expect(log.at(-1)).toMatchObject({ call: 'method UserPresence:online', user: 'demo' });
    expect(openSockets()).toHaveLength(1);
  });

  it('asks again for what was refused only for now, and says that something was missed', async () => {
    const { client } = await signIn();
    const sub = 'sub stream-notify-all';
    const subscribe = () => client.subscribe('stream-notify-all', 'public-settings-changed');
    // A 403 is final for this connection: subscribe resolves with the refusal and doesn't try
    // again.
    await setRule({ call: sub, status: 403 });
    await expect(subscribe()).resolves.toMatchObject({ refusal: { error: 403 } });

    const events: string[] = [];
    for (const event of ['login', 'back']) client.onStreamData(event, () => events.push(event));
    await setRule({ call: sub, status: 500 });
    // The first try gets a 500, the second no answer in time, the third goes through. Events may
    // have passed meanwhile, hence a "back" without any new login.
    await setRule({ call: sub, delay: 60_000 });
    const { refusal } = await subscribe();
    expect(refusal).toBeUndefined();
    await until(() => events.length);
    expect(events).toEqual(['back']);

    // One that is refused while the connection is renewed holds up the login no longer than it has to.
    await setRule({ call: sub, status: 500 });
    await disturb('close');
    await until(() => events.length > 1);
    await new Promise((resolve) => setTimeout(resolve, 700));
    expect(events).toEqual(['back', 'login']);
    // One for the refused subscription and three for the other (500, no answer, success); after
    // the cut both again, and one repeat for the new 500: 1 + 3 + 2 + 1 = 7.
    expect(await logged(sub)).toHaveLength(7);
  });

  it('ends in one open socket when the server comes up late', async () => {
    await disturb('down');
    const onConnected = jest.fn();
    const client = create({ onConnected });
    client.connect();
    await until(() => sockets.length >= 3);
    expect(onConnected).not.toHaveBeenCalled();

    await disturb('restore');
    await until(() => onConnected.mock.calls.length);
    await client.login(DEMO);
    // Longer than any timer that an earlier attempt could have left.
    await new Promise((resolve) => setTimeout(resolve, timings.limit + timings.retry));
    // A timer left over would show as a second onConnected, a second socket or a second login.
    expect(onConnected).toHaveBeenCalledTimes(1);
    expect(openSockets()).toHaveLength(1);
    expect(await logged('method login')).toHaveLength(1);
  });

  it('gives up a server method for which no connection comes', async () => {
    const { client } = await signIn();
    await disturb('down');
    // The socket has to be gone first. A call cut off while it waits fails with another error,
    // "connection closed".
    await until(() => !openSockets().length);
    await expect(client.methodCall('getUsersOfRoom')).rejects.toMatchObject({ textKey: 'Network_failed' });
  });

  it('opens at once for a login, whatever pause is left', async () => {
    // After the cut the client would pause for 60 s, so the login can only succeed soon if it
    // opens a connection itself.
    const client = create({ timings: { ...timings, retry: 60_000 } });
    client.connect();
    await until(() => openSockets().length);
    await disturb('close');
    await until(() => !openSockets().length);
    await expect(client.login(DEMO)).resolves.toMatchObject({ username: 'demo' });
  });

  it('opens again soon although the clock was set back meanwhile', async () => {
    const { client } = await signIn();
    const isBack = new Promise((resolve) => client.onStreamData('login', resolve));
    // new Date() doesn't go through Date.now, so this gives the time of three hours ago without
    // calling itself. A pause measured by Date.now would last three hours longer.
    const clock = jest.spyOn(Date, 'now').mockImplementation(() => +new Date() - 3 * 3600 * 1000);
    await disturb('close');
    await isBack;
    clock.mockRestore();
  });

  it('tries again on another connection where the login gets no answer', async () => {
    const { client } = await signIn();
    const isBack = new Promise((resolve) => client.onStreamData('login', resolve));
    // The rule is spent on the first renewal; the login on the connection after it is answered.
    await setRule({ call: 'method login', delay: 60_000 });
    await disturb('close');
    await isBack;
    await client.methodCall('UserPresence:online');
  });

  it('replaces a server that fell silent', async () => {
    const { client } = await signIn();
    await client.subscribe('stream-notify-all', 'public-settings-changed');
    const isBack = new Promise((resolve) => client.onStreamData('login', resolve));
    // The client isn't told of this. It has to notice by a ping that stays without answer, and the
    // short timings let that happen within the wait.
    await disturb('silence');
    await until(() => sockets.length > 1);
    await disturb('restore');
    await isBack;

    expect(openSockets()).toHaveLength(1);
    expect(await logged('sub stream-notify-all')).toHaveLength(2);
  });

  it('finds out when the app returns that its connection belongs to a network of before', async () => {
    // The regular ping is a minute away, so the second socket must come from the probe in
    // checkAndReopen.
    const { client } = await signIn({ timings: { ...timings, ping: 60_000 } });
    sockets[0]!.pause();
    client.checkAndReopen();
    await until(() => sockets.length > 1);
  });

  it('asks for a new login when the server no longer takes the old one', async () => {
    const onConnected = jest.fn();
    await signIn({ onConnected });
    onConnected.mockClear();
    // A login refused with 403 isn't tried again. The socket stays open for a new one, and
    // onConnected reports that.
    await setRule({ call: 'method login', status: 403 });
    await disturb('close');
    await until(() => onConnected.mock.calls.length);
    expect(openSockets()).toHaveLength(1);
  });

  it('stays closed after it was left, and calls off what waited for it', async () => {
    const { client } = await signIn();
    await setRule({ call: 'method joinRoom', delay: 60_000 });
    const pending = client.methodCall('joinRoom', 'any').catch((error) => error);
    await until(async () => (await logged('method joinRoom')).length);
    client.disconnect();
    expect(isCancelled(await pending)).toBe(true);
    // After disconnect even the return to the foreground opens nothing. Two retry pauses, 400 ms,
    // would reveal an attempt that was still planned.
    client.checkAndReopen();
    await expect(client.methodCall('UserPresence:away')).rejects.toThrow('without open connection');
    await new Promise((resolve) => setTimeout(resolve, 2 * timings.retry));
    expect(sockets).toHaveLength(1);
    expect(openSockets()).toHaveLength(0);
  });
});

describe('a second factor', () => {
  const call = 'POST users.setStatus';

  it('is asked for, marked when wrong, and goes along with the repeated call', async () => {
    const { client } = await signIn();
    const codes = ['111111', '222222'];
    const asked = answerPrompts(({ submit }) => submit(codes.shift()!));
    await setRule({ call, ...refusal('totp-required') });
    await setRule({ call, ...refusal('totp-invalid') });

    await expect(client.setUserStatus('busy', '')).resolves.toMatchObject({ success: true });
    expect(asked).toEqual([
      { method: 'totp', invalid: false },
      { method: 'totp', invalid: true },
    ]);
    // The first try carries no code; each refusal then brings a prompt and the same call with the
    // new code. No rule is left for the third, so it succeeds.
    const sent = (await logged(call)).map(({ headers }) => headers['x-2fa-code']);
    expect(sent).toEqual([undefined, '111111', '222222']);
  });

  it('is asked for once when two calls are refused together', async () => {
    const { client } = await signIn();
    // Answered when both have been refused.
    const asked = answerPrompts(async ({ submit }) => {
      // If the answer came before the second refusal, the second call might go out with the code
      // already known, and the test would show nothing about sharing one prompt.
      await until(async () => (await logged(call)).length === 2);
      submit('111111');
    });
    await setRule({ call, times: 2, ...refusal('totp-required') });

    await Promise.all([client.setUserStatus('busy', 'a'), client.setUserStatus('busy', 'b')]);
    expect(asked).toHaveLength(1);
  });

  it('blames nobody for a code that has expired since', async () => {
    const { client } = await signIn();
    const codes = ['111111', '222222'];
    const asked = answerPrompts(({ submit }) => submit(codes.shift()!));
    await setRule({ call, ...refusal('totp-required') });
    await client.setUserStatus('busy', '');
    // The code of the first call is remembered and sent with the second. When it is turned down,
    // the call is repeated without any, and only that refusal prompts. The user typed nothing
    // wrong, so the prompt isn't marked: old code, none, new code.
    await setRule({ call, ...refusal('totp-invalid') });
    await setRule({ call, ...refusal('totp-required') });
    await client.setUserStatus('away', '');

    expect(asked.map(({ invalid }) => invalid)).toEqual([false, false]);
    const sent = (await logged(call)).map(({ headers }) => headers['x-2fa-code']);
    expect(sent).toEqual([undefined, '111111', '111111', undefined, '222222']);
  });

  it('goes with server methods, but never with those that other users hear', async () => {
    const { client } = await signIn();
    answerPrompts(({ submit }) => submit('111111'));
    const method = 'method UserPresence:away';
    await setRule({
      call: method,
      status: 400,
      body: { error: 'totp-required', details: { method: 'totp' } },
    });
    // The prompt answered here leaves a remembered code that the next call could carry. What goes
    // into stream-notify-room reaches other users, so it must stay out of there.
    await client.methodCall('UserPresence:away');
    await client.methodCall('stream-notify-room', 'room/typing', 'demo', true).catch(() => {});

    const answer = { twoFactorCode: '111111', twoFactorMethod: 'totp' };
    expect((await logged(method)).map(({ params }) => params)).toEqual([[''], [answer]]);
    expect((await logged('method stream-notify-room'))[0]!.params.at(-1)).toBe('');
  });

  it('ends the call as cancelled when the user gives up', async () => {
    const { client } = await signIn();
    answerPrompts(({ cancel }) => cancel());
    await setRule({ call, ...refusal('totp-required') });
    const failure = await client.setUserStatus('busy', '').catch((error) => error);
    expect(isCancelled(failure)).toBe(true);
    // Cancelling brings no repeat: the server saw the call once.
    expect(await logged(call)).toHaveLength(1);
  });

  it('completes a login', async () => {
    const codes = ['000000', '654321'];
    const asked = answerPrompts(({ submit }) => submit(codes.shift()!));
    const client = create();
    client.connect();
    // This account needs a code without any rule. The first one is wrong, so the second prompt is
    // marked.
    const user = await client.loginWithPassword({ ...DEMO, user: 'secure' });
    expect(user.username).toBe('secure');
    expect(asked.map(({ invalid }) => invalid)).toEqual([false, true]);
  });
});

// Each row is a server version and the login body expected for it: username and ldapPass on 3.8.0,
// user and password on 3.9.0, both with the code at the top level.
test.each([
  ['3.8.0', { username: 'li', ldapPass: 'secret', ldap: true, ldapOptions: {}, code: '111111' }],
  ['3.9.0', { user: 'li', password: 'secret', code: '111111' }],
])('repeats a directory login on version %s with the code where it is read', async (version, expected) => {
  const client = create({
    environment: { settings: () => ({ LDAP_Enable: true }), version: () => version, user: () => ({}) },
  });
  answerPrompts(async ({ submit }) => {
    // The environment has no username during a login, so the request for a code has to take the
    // typed one, "li".
    await client.sendEmailCode();
    submit('111111');
  });
  // The rule covers the first try only. The repeat meets the server's own check and gets a 401 for
  // this user; what counts is the body it was sent with.
  await setRule({ call: 'POST login', status: 401, body: { error: 'totp-required' } });
  await expect(client.loginWithPassword({ user: 'li', password: 'secret' })).rejects.toMatchObject({
    status: 401,
  });
  expect((await logged('POST login'))[1]!.params).toEqual(expected);
  expect((await logged('POST users.2fa.sendEmailCode'))[0]!.params).toEqual({ emailOrUsername: 'li' });
});

describe('a login that is given up', () => {
  it('asks for no code when its answer comes, and leaves the next one alone', async () => {
    const client = create();
    client.connect();
    const asked = answerPrompts(({ submit }) => submit('654321'));
    // The answer is held back so that the login can be given up in between. This user would be
    // asked for a code, but the prompt must no longer appear.
    await setRule({ call: 'POST login', delay: 500 });
    const left = client.loginWithPassword({ ...DEMO, user: 'secure' }).catch((error) => error);
    await until(async () => (await logged('POST login')).length);
    client.giveUpLogin();
    const { id } = await client.loginWithPassword(DEMO);
    expect(isCancelled(await left)).toBe(true);
    expect(asked).toEqual([]);
    await client.getUsernameSuggestion();
    // The request after both logins must carry the identity of the second; the late end of the
    // first may neither replace nor clear it.
    expect((await readLog()).at(-1)!.headers).toMatchObject({ 'x-user-id': id });
  });

  it('takes its question along', async () => {
    const client = create();
    client.connect();
    let question: TwoFactorRequest | undefined;
    answerPrompts((request) => (question = request));
    const left = client.loginWithPassword({ ...DEMO, user: 'secure' }).catch((error) => error);
    await until(() => question);
    expect(question).toMatchObject({ account: 'secure' });
    client.giveUpLogin();
    // This signal tells a prompt on the screen that nobody waits for its answer any more.
    expect(question!.ended.aborted).toBe(true);
    expect(isCancelled(await left)).toBe(true);
  });

  it('leaves no session on the server', async () => {
    const client = create();
    client.connect();
    await setRule({ call: 'POST login', delay: 300 });
    const left = client.loginWithPassword(DEMO).catch(() => {});
    // The server already has the request, so it creates a session although the client gives up.
    // The client must still take that answer and log out with it; the user in the log entry shows
    // that the logout was made under that session.
    await until(async () => (await logged('POST login')).length);
    client.giveUpLogin();
    await left;
    await until(async () => (await logged('POST logout')).length);
    expect((await logged('POST logout'))[0]).toMatchObject({ user: 'demo' });
  });
});

it('sends a server method with its dates over REST where the server wants it', async () => {
  const environment = {
    settings: () => ({ API_Use_REST_For_DDP_Calls: true }),
    version: () => null,
    user: () => ({}),
  };
  const { client } = await signIn({ environment });
  const call = 'POST method.call/spotlight';
  // The reply holds the method's answer as JSON text in message, so it is parsed twice. Dates go
  // out as {"$date": 5}, since plain JSON would make strings of them.
  await setRule({ call, body: { message: '{"msg":"result","result":[0]}' } });
  await expect(client.methodCallWrapper('spotlight', new Date(5))).resolves.toEqual([0]);
  const [sent] = await logged(call);
  expect(JSON.parse(sent!.params.message)).toEqual({ method: 'spotlight', params: [{ $date: 5 }] });

  // The HTTP status is a success here. The failure sits in the inner message and must reject all
  // the same.
  await setRule({ call, body: { message: '{"error":{"error":"error-not-allowed"}}' } });
  await expect(client.methodCallWrapper('spotlight')).rejects.toMatchObject({ error: 'error-not-allowed' });
});

it('takes a refusal under a status of success for one', async () => {
  const { client } = await signIn();
  const body = { success: false, error: 'error-code-invalid' };
  const calls: [string, () => Promise<unknown>][] = [
    ['GET rooms.info', () => client.getRoomInfo('r')],
    ['POST channels.join', () => client.joinRoom('r', 'wrong', 'c')],
    ['POST teams.convertToChannel', () => client.convertTeamToChannel({ teamId: 't' })],
    ['POST chat.sendMessage', () => client.sendMessage({ _id: 'm', rid: 'r', msg: 'text' })],
    ['DELETE push.token', () => client.removePushToken('token')],
  ];
  for (const [call, ask] of calls) {
    await setRule({ call, body });
    await expect(ask()).rejects.toMatchObject({ status: 200, data: body });
  }
  // Some replies only bring what was asked for. A text has to be taken, and said to be.
  await setRule({ call: 'GET users.info', body: { user: { _id: 'u' } } });
  await expect(client.getUserInfo('u')).resolves.toEqual({ user: { _id: 'u' } });
  await setRule({ call: 'POST chat.sendMessage', body: {} });
  await expect(client.sendMessage({ _id: 'm', rid: 'r', msg: 'text' })).rejects.toMatchObject({ data: {} });

  const asked = answerPrompts(({ submit }) => submit('111111'));
  // A demand for a second factor is also recognised under status 200: the prompt comes and the
  // call is repeated.
  await setRule({ call: 'POST users.setStatus', body: { success: false, errorType: 'totp-required' } });
  await expect(client.setUserStatus('busy', '')).resolves.toMatchObject({ success: true });
  expect(asked).toHaveLength(1);
});

it('gives another server nothing of what one server issued', async () => {
  const other = await startServer({ control: true });
  try {
    const { client, user } = await signIn({ basicAuth: 'c2VjcmV0OnNlY3JldA==' });
    answerPrompts(({ submit }) => submit('111111'));
    await setRule({ call: 'POST users.setStatus', ...refusal('totp-required') });
    // This leaves a remembered code, so the client now holds the basic credentials, a code and a
    // token that all belong to this server.
    await client.setUserStatus('busy', '');
    await client.getPublic(`${server.url}/api/info`);
    await client.getPublic(`${other.url}/api/info`);

    const secrets = /c2VjcmV0|111111|x-2fa/;
    // A cross-check: the server's own request does carry some of it, so its absence at the other
    // one means something.
    expect(JSON.stringify((await readLog()).at(-1)!.headers)).toMatch(secrets);
    // Pictures follow redirects, which take the headers along.
    expect(JSON.stringify(client.headersFor(`${server.url}/avatar/demo`))).not.toMatch(/111111|x-2fa/);
    const log = JSON.stringify(await readLog(other));
    expect(log).toContain('/api/info');
    expect(log).not.toMatch(secrets);
    expect(log).not.toContain(user.token);
  } finally {
    await other.stop();
  }
});

// A call that may have changed something fails with Answer_missing, one that only reads with
// Network_failed, as it can be repeated without harm.
it.each([
  ['POST subscriptions.read', 'Answer_missing', ({ post }) => post('subscriptions.read', {}, 200)],
  ['GET rooms.get', 'Network_failed', ({ get }) => get('rooms.get', {}, 200)],
  ['method joinRoom', 'Answer_missing', ({ methodCall }) => methodCall('joinRoom', 'any')],
  ['method getUsersOfRoom', 'Network_failed', ({ methodCall }) => methodCall('getUsersOfRoom', 'any')],
] satisfies [string, string, (client: ChatClient) => Promise<unknown>][])(
  'waits no longer than its limit for %s, and knows whether something may have changed',
  async (call, textKey, ask) => {
    // The methodCall rows pass no limit, so answer sets the same 200 ms that the REST rows pass.
    // The server would take 3 s.
    const { client } = await signIn({ timings: { ...timings, answer: 200 } });
    await setRule({ call, delay: 3000 });
    await expect(ask(client)).rejects.toMatchObject({ textKey });
  },
);

it('knows whether something may have changed where a request breaks', async () => {
  const { client } = await signIn();
  const read = () => client.post('subscriptions.read', {});
  const { fetch } = globalThis;
  // The request reaches the server before the error is thrown, as when a line breaks with the
  // answer on its way. A POST may then have had its effect; a GET changes nothing.
  globalThis.fetch = async (...request) => {
    await fetch(...request);
    throw new TypeError('Failed to fetch');
  };
  await expect(read()).rejects.toMatchObject({ textKey: 'Answer_missing' });
  await expect(client.get('rooms.get')).rejects.toMatchObject({ textKey: 'Network_failed' });
  // Put back before disturb, because control uses the global fetch as well and would fail with the
  // replacement.
  globalThis.fetch = fetch;

  await disturb('down');
  await until(() => !openSockets().length);
  // With no server to reach, the same POST can't have changed anything, hence the other key.
  await expect(read()).rejects.toMatchObject({ textKey: 'Network_failed' });
});

it('calls off what is under way, and goes on', async () => {
  const { client } = await signIn();
  await setRule({ call: 'GET users.info', delay: 60_000 });
  const pending = client.getUserInfo('someone').catch((error) => error);
  await until(async () => (await logged('GET users.info')).length);
  // Unlike disconnect, abort ends only what is under way; the next request works.
  client.abort();
  expect(isCancelled(await pending)).toBe(true);
  await expect(client.getUsernameSuggestion()).resolves.toMatchObject({ success: true });
});
