/** @jest-environment node */
import { mkdtempSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findSeed } from './seeds';
import { call, connect, digest, signIn, start, stop, withPassword } from './test-client';

// Runs after failed tests too. A test that stops the server midway has to start another, so that
// there is one to stop here.
afterEach(stop);

describe('signing in', () => {
  it('takes a password or a token, over REST and over a socket, also after a restart', async () => {
    await start({ seed: 'empty' });
    const { userId, authToken } = await signIn('demo');
    const overSocket = await (await connect()).method('login', withPassword('demo'));
    expect(overSocket.result).toMatchObject({ id: userId, type: 'password', token: expect.any(String) });

    // The second server starts from another seed, so both tokens and the user's id must hold
    // across a restart and a change of data.
    await stop();
    await start({ seed: 'demo' });
    const again = await call('POST login', { resume: overSocket.result.token });
    expect(again.body.data).toMatchObject({ userId, me: { username: 'demo', emails: expect.any(Array) } });
    // Searches the whole answer as text, so that the digest would be found at whatever depth it
    // sat.
    expect(JSON.stringify(again.body)).not.toContain(digest);
    const resumed = await (await connect()).method('login', { resume: authToken });
    expect(resumed.result).toMatchObject({ id: userId, token: authToken });
  });

  it('refuses wrong passwords, forged tokens and people without an account', async () => {
    await start();
    // Besides wrong and empty passwords there is an empty digest, a real token with only its last
    // character changed, and a login that names nothing at all. Each must end in the same 401.
    const refusals = [
      { user: 'demo', password: 'wrong' },
      { user: 'nobody', password: 'halvora-demo' },
      { user: 'fanghai', password: '' },
      { user: 'demo', password: { digest: '', algorithm: 'sha-256' } },
      { resume: (await signIn('demo')).authToken.replace(/.$/, '!') },
      {},
    ];
    for (const credentials of refusals) {
      expect(await call('POST login', credentials)).toMatchObject({ status: 401, body: { status: 'error' } });
    }
    // Over the socket a refusal is no status but an error in the answer, whose reason is a text
    // for the user.
    const { error } = await (await connect()).method('login', { resume: 'x'.repeat(43) });
    expect(error.reason).toMatch(/you've been logged out by the server/i);
  });

  it('ends the token everywhere with a logout', async () => {
    await start({ seed: 'empty' });
    const { authToken, headers } = await signIn('demo');
    const client = await connect();
    await client.method('login', { resume: authToken });
    // Listens before the logout is sent: a socket that closed earlier than the listener came would
    // leave the test waiting.
    const closed = new Promise((resolve) => client.socket.once('close', resolve));

    expect((await call('POST logout', {}, headers)).status).toBe(200);
    await closed;
    // The token has to be dead in both uses, as a header of a call and as a means to log in again.
    expect((await call('POST logout', {}, headers)).status).toBe(401);
    expect((await call('POST login', { resume: authToken })).status).toBe(401);
  });
});

it('answers the public settings that were asked for', async () => {
  await start({ seed: 'empty' });
  const ids = (query: object, more = '') =>
    call(`GET settings.public?query=${encodeURIComponent(JSON.stringify(query))}${more}`).then(({ body }) =>
      body.settings.map(({ _id }: { _id: string }) => _id),
    );
  // The answer comes in the server's order, not in that of the question, and an unknown id is left
  // out without an error.
  expect(await ids({ _id: { $in: ['uniqueID', 'Site_Name', 'unknown'] } })).toEqual([
    'Site_Name',
    'uniqueID',
  ]);
  // The count cuts the list after it is ordered: "uniqueID" is asked for first, yet "Site_Name" is
  // the one that remains.
  expect(await ids({ _id: { $in: ['uniqueID', 'Site_Name'] } }, '&count=1')).toEqual(['Site_Name']);
  expect(await ids({ _id: 'E2E_Enable' })).toEqual(['E2E_Enable']);
  expect((await call('GET settings.public?query={')).status).toBe(400);
  // Without a query a page holds 50 settings, while the total counts all 68. The number is exact,
  // so it changes with each public setting added or removed.
  expect((await call('GET settings.public')).body).toMatchObject({ success: true, count: 50, total: 68 });
});

describe('private rooms', () => {
  it('let only members hear and see what is sent there', async () => {
    await start();
    // A copy of the demo data that serves only to look up ids. They fit the running server because
    // the seed gives the same ids at every start.
    const workspace = findSeed('demo')();
    const idOf = (name: string) => workspace.rooms.named(name)?._id ?? '';
    const client = await connect();
    // Refused three times for different reasons: here nobody is signed in, then "demo" is no
    // member of the room, and last the stream belongs to another user. Only "design" answers
    // "ready".
    expect((await client.subscribe('stream-room-messages', idOf('lunch'))).msg).toBe('nosub');
    await client.method('login', withPassword('demo'));
    expect((await client.subscribe('stream-room-messages', idOf('management'))).msg).toBe('nosub');
    expect((await client.subscribe('stream-room-messages', idOf('design'))).msg).toBe('ready');
    expect((await client.subscribe('stream-notify-user', 'someone/message')).msg).toBe('nosub');

    const pair = workspace.users.named('second')?._id ?? '';
    // Gathers the messages of all direct rooms of "second", to find a picture that was sent in
    // private.
    const direct = workspace.rooms
      .subscriptionsOf(pair)
      .flatMap(({ rid, t }) => (t === 'd' ? workspace.messages.inRoom(rid) : []));
    const picture = direct.find(({ attachments }) => attachments)?.attachments?.[0]?.image_url;
    const { headers, userId, authToken } = await signIn('demo');
    // An image element cannot send headers of its own, so the id and the token are also taken from
    // the address.
    expect(await call(`GET ${picture}?zn_uid=${userId}&zn_token=${authToken}`)).toMatchObject({
      status: 200,
      headers: { 'content-type': 'image/png' },
    });
    expect((await call(`GET ${picture}`, undefined, headers)).status).toBe(200);
    // A signed-in user who is not in the room gets 403; without credentials the answer is 401.
    expect((await call(`GET ${picture}`, undefined, (await signIn('agent')).headers)).status).toBe(403);
    expect((await call(`GET ${picture}`)).status).toBe(401);
  });
});

it('tells others who comes and goes', async () => {
  await start();
  const watcher = await connect();
  await watcher.method('login', withPassword('second'));
  // The watcher has to subscribe before the other signs in, or the news of it would be missed.
  await watcher.subscribe('stream-notify-logged', 'user-status');
  const other = await connect();
  const { result } = await other.method('login', withPassword('demo'));
  await other.find(({ collection, fields }) => collection === 'users' && fields.status === 'online');
  // The first argument is a list with the user's id at 0 and the status code at 2: 1 after the
  // login, 0 once the socket has closed.
  const news = (code: number) =>
    watcher.find(({ fields }) => fields?.args?.[0][0] === result.id && fields.args[0][2] === code);
  await news(1);
  other.socket.close();
  await news(0);
});

describe('test controls', () => {
  it('delay and replace calls, and list them', async () => {
    await start({ seed: 'empty' });
    // A rule with "times" answers that many calls, one without it a single call: the second login
    // below succeeds again. A rule with only a delay lets the real answer through, later.
    const rules = [
      { call: 'GET settings.oauth', status: 503, body: { success: false }, times: 2 },
      { call: 'GET /api/info', delay: 80 },
      { call: 'method login', status: 400, body: { error: 'totp-required', details: { method: 'email' } } },
    ];
    await call('POST /_control/rules', { rules });

    const statuses = [];
    for (let turn = 0; turn < 3; turn++) statuses.push((await call('GET settings.oauth')).status);
    expect(statuses).toEqual([503, 503, 200]);
    const before = Date.now();
    expect((await call('GET /api/info')).body.success).toBe(true);
    // Leaves 5 of the 80 milliseconds as slack, since timers and the clock do not round alike.
    expect(Date.now() - before).toBeGreaterThanOrEqual(75);
    const client = await connect();
    expect((await client.method('login', withPassword('demo'))).error).toEqual(rules[2]?.body);
    expect((await client.method('login', withPassword('demo'))).result.type).toBe('password');
    await client.method('nonsense', 1);

    const { body } = await call('GET /_control/log');
    // Replaced calls and unknown methods are logged too, but not those to the controls. The user
    // is the one known when the call came in, so even the successful login has null and only the
    // call after it has "demo".
    expect(body.map((entry: any) => [entry.via, entry.call, entry.user])).toEqual([
      ...Array(3).fill(['rest', 'GET settings.oauth', null]),
      ['http', 'GET /api/info', null],
      ['ddp', 'method login', null],
      ['ddp', 'method login', null],
      ['ddp', 'method nonsense', 'demo'],
    ]);
    await call('POST /_control/reset', { seed: 'demo' });
    expect((await call('GET /_control/log')).body).toEqual([]);
  });

  it('take the server down while the app is still served, and bring it back', async () => {
    const app = mkdtempSync(join(tmpdir(), 'app-'));
    writeFileSync(join(app, 'index.html'), '<p>app</p>');
    await start({ seed: 'empty', app });
    const client = await connect();
    const closed = new Promise((resolve) => client.socket.once('close', resolve));
    await call('POST /_control/sockets', { action: 'down' });
    await closed;
    // While the server is down a call fails as a lost connection does, without a status, so the
    // promise rejects. Paths of the app and the controls still answer.
    await expect(call('GET /api/info')).rejects.toThrow();
    await expect(connect()).rejects.toThrow();
    expect((await call('GET /room/abc')).body).toBe('<p>app</p>');
    await call('POST /_control/sockets', { action: 'restore' });
    expect((await call('GET /api/info')).status).toBe(200);
    // Needs no expectation, because connecting throws if the socket does not open or the greeting
    // stays away.
    await connect();
  });

  it('answer only on this machine, and only when asked for', async () => {
    await start({ seed: 'empty' });
    // Each of these headers is enough on its own for a 403.
    const foreign: Record<string, string>[] = [
      { Host: 'elsewhere.example' },
      { Origin: 'http://elsewhere.example' },
      // As a browser says of a link, where it names no origin.
      { 'Sec-Fetch-Site': 'cross-site' },
    ];
    for (const headers of foreign) {
      expect((await call('GET /_control/log', undefined, headers)).status).toBe(403);
    }
    await stop();
    // Without controls the path is simply unknown, hence 404 and not 403. The option must be
    // given, since the test client turns them on by default.
    await start({ seed: 'empty', control: false });
    expect((await call('GET /_control/log')).status).toBe(404);
  });
});

it('sends the compressed copy of a file to those who take it', async () => {
  const app = mkdtempSync(join(tmpdir(), 'app-'));
  // The copies are not really compressed. Each holds its own name's ending, so the body tells
  // which file was sent.
  for (const ending of ['', '.gz', '.br']) writeFileSync(join(app, `engine.wasm${ending}`), `wasm${ending}`);
  writeFileSync(join(app, 'index.html'), '<p>app</p>');
  await start({ seed: 'empty', app });

  // Brotli goes before gzip where both are taken. A quality of 0 rules an encoding out, and upper
  // case makes no difference.
  const cases: [accepted: string | undefined, body: string, encoding?: string][] = [
    ['gzip, deflate, br, zstd', 'wasm.br', 'br'],
    ['gzip, deflate', 'wasm.gz', 'gzip'],
    ['br;q=0, GZIP;q=0.5', 'wasm.gz', 'gzip'],
    ['identity', 'wasm'],
    [undefined, 'wasm'],
  ];
  for (const [accepted, body, encoding] of cases) {
    const answer = await call('GET /engine.wasm', undefined, accepted ? { 'Accept-Encoding': accepted } : {});
    expect(answer.body).toBe(body);
    expect(answer.headers['content-encoding']).toBe(encoding);
    // The type is that of the original, the length that of the copy sent: 7 for "wasm.br", 4 for
    // "wasm". "Vary" is there for the plain file too, so that caches keep the variants apart.
    expect(answer.headers).toMatchObject({
      'content-type': 'application/wasm',
      'content-length': String(body.length),
      vary: 'Accept-Encoding',
    });
  }
  // The page has no compressed copy beside it, so it goes out plain although Brotli is accepted.
  const plain = await call('GET /', undefined, { 'Accept-Encoding': 'br' });
  expect(plain).toMatchObject({ status: 200, body: '<p>app</p>' });
});

it('serves the files of the app and nothing beside them', async () => {
  const app = mkdtempSync(join(tmpdir(), 'app-'));
  const secret = join(mkdtempSync(join(tmpdir(), 'other-')), 'secret.txt');
  writeFileSync(secret, 'secret');
  writeFileSync(join(app, 'index.html'), '<p>app</p>');
  writeFileSync(join(app, 'engine-0123456789abcdef0123456789abcdef.wasm'), 'wasm');
  // The link itself lies inside the app, and only its target is outside; checking the path alone
  // would not notice it.
  symlinkSync(secret, join(app, 'link.txt'));
  await start({ seed: 'empty', app });

  expect((await call('GET /')).headers).toMatchObject({
    'cache-control': 'no-cache',
    'content-security-policy': "frame-ancestors 'self'",
  });
  // A file with a hash in its name may be cached for good, as new content gets a new name. The
  // page that names such files has to be asked for anew.
  expect((await call('GET /engine-0123456789abcdef0123456789abcdef.wasm')).headers).toMatchObject({
    'content-type': 'application/wasm',
    'cache-control': expect.stringContaining('immutable'),
  });
  // Steps upwards are tried plain and percent-encoded, with the slash encoded too. A missing
  // script is a 404, unlike a path such as "/room/abc", which gets the page of the app.
  const outside = [
    `/..${secret}`,
    `/%2e%2e${secret}`,
    `/..%2f..${secret}`,
    '/link.txt',
    '/missing.js',
    '/%00.txt',
  ];
  for (const path of outside) expect((await call(`GET ${path}`)).status).toBe(404);
});
