/** @jest-environment node */
import { createHash } from 'node:crypto';
import { act, call, connect, digest, signIn, start, stop } from '../test-client';

// Each test starts a server with its own data, so it has to be stopped after each, also after one
// that failed.
afterEach(stop);

/**
 * The number of the seeded user "second", as the login below shows.
 */
const phone = '13800000002';

describe('signing in by phone', () => {
  it('takes a code once, and not after too many wrong ones', async () => {
    await start({ seed: 'empty' });
    const login = (code: string) => call('POST mobile.login', { mobile: phone, code });
    // The code that works further down is refused as long as none has been asked for.
    expect(await login('123456')).toMatchObject({ status: 400, body: { error: '请先获取验证码' } });
    expect((await call('POST sms.sent', { mobile: phone })).body).toEqual({ success: true });
    // A second request right after the first is turned away as too frequent.
    expect((await call('POST sms.sent', { mobile: phone })).body.error).toMatch(/^发送过于频繁/);
    // One wrong try does not use the code up: the right one still works on the next line.
    expect((await login('000000')).body.error).toBe('验证码不正确');
    expect((await login('123456')).body).toMatchObject({ success: true, me: { username: 'second' } });
    // The login above has spent the code.
    expect((await login('123456')).status).toBe(400);

    await call('POST sms.sent', { mobile: phone });
    // Five wrong tries end the code, so the right one comes too late as the sixth.
    for (let tries = 0; tries < 5; tries++) await login('000000');
    expect((await login('123456')).body.error).toBe('验证码已失效，请重新获取');
  });

  it('gives an unknown number a new account, which then chooses a free name', async () => {
    await start({ seed: 'empty' });
    const { body } = await call('POST mobile.token', { token: 'carrier-13900001234' });
    // The account exists and is signed in before it has a name.
    expect(body.me).not.toHaveProperty('username');
    const headers = { 'X-User-Id': body.userId, 'X-Auth-Token': body.authToken };
    const save = (username: string) =>
      call('POST users.updateOwnBasicInfo', { data: { username } }, headers).then(({ status }) => status);
    // The elements are awaited from left to right, so the saves run one after the other. "Demo"
    // differs from the existing "demo" in its capital letter alone and is refused all the same.
    expect([await save('Demo'), await save('a b'), await save('all'), await save('xinren')]).toEqual([
      400, 400, 400, 200,
    ]);
    // Signing in again shows that the name was stored, and with the same account.
    const again = await call('POST login', { resume: body.authToken });
    expect(again.body.data.me).toMatchObject({ _id: body.userId, username: 'xinren' });
  });

  it('sets a new password, which ends all logins', async () => {
    await start({ seed: 'empty' });
    // Taken before the reset, to see below that this login has ended.
    const before = await signIn('second');
    await call('POST sms.sent', { mobile: phone });
    const reset = (password: string) =>
      call('POST users.resetPassword', {
        mobile: phone,
        code: '123456',
        password,
        confirmPassword: password,
      });
    // The refused reset leaves the code valid, for the next line uses it again without asking for
    // another.
    expect((await reset('halvora-demo')).body.error).toContain('password same as current');
    expect((await reset('new-secret')).body.success).toBe(true);
    // Neither the earlier token nor the old password works any more.
    expect((await call('POST login', { resume: before.authToken })).status).toBe(401);
    expect((await call('POST login', { user: 'second', password: 'halvora-demo' })).status).toBe(401);
    const { body } = await call('POST login', { user: 'second', password: 'new-secret' });
    // A login made after the reset does hold, so only the earlier ones were ended.
    expect((await call('POST login', { resume: body.data.authToken })).status).toBe(200);
  });
});

it('signs a user out everywhere by a control, and nobody else', async () => {
  await start({ seed: 'empty' });
  const [{ authToken }, other] = [await signIn('demo'), await signIn('second')];
  const client = await connect();
  await client.method('login', { resume: authToken });
  // Listens before the control is called, or the socket could close unheard and the test would
  // wait for ever.
  const closed = new Promise((resolve) => client.socket.once('close', resolve));
  await call('POST /_control/logout', { username: 'demo' });
  await closed;
  // Needs a new connection, because the server has closed the first one.
  const { error } = await (await connect()).method('login', { resume: authToken });
  expect(error.reason).toMatch(/you've been logged out by the server/i);
  // The other user's token still works, and "demo" can sign in anew: the logins ended, not the
  // account.
  expect((await call('POST login', { resume: other.authToken })).status).toBe(200);
  expect((await signIn('demo')).userId).toBeDefined();
});

describe('the second factor', () => {
  // A whole set of credentials, user name included, in spite of its name.
  const password = { user: 'secure', password: 'halvora-demo' };
  // Cuts an answer down to the three values that tell the cases apart: status, error and the kind
  // of code asked for.
  const login = (credentials: object) =>
    call('POST login', credentials).then(({ status, body }) => [status, body.error, body.details?.method]);

  it('is asked for when signing in with the password, whichever way the code comes', async () => {
    await start({ seed: 'empty' });
    expect(await login(password)).toEqual([401, 'totp-required', 'totp']);
    expect(await login({ ...password, code: '111111' })).toEqual([401, 'totp-invalid', 'totp']);
    // With a wrong password even the right code gives a plain 403 that names no method, so the
    // answer does not tell that a second factor exists.
    expect(await login({ user: 'secure', password: 'wrong', code: '654321' })).toEqual([401, 403, undefined]);
    expect(await login({ ...password, code: '654321' })).toEqual([200, undefined, undefined]);
    // The same credentials and code, nested in a totp record.
    expect(await login({ totp: { login: password, code: '654321' } })).toEqual([200, undefined, undefined]);
    expect((await call('POST mobile.token', { token: 'carrier-13800000005' })).status).toBe(400);
  });

  it('guards what a stolen login must not do, over REST and over a socket', async () => {
    await start({ seed: 'empty' });
    const { body } = await call('POST login', { ...password, code: '654321' });
    const { userId, authToken } = body.data;
    // Over REST the code travels in headers, which each try adds through this parameter.
    const change = (more = {}) =>
      call(
        'POST users.updateOwnBasicInfo',
        { data: { newPassword: 'changed', name: '新名字' } },
        { 'X-User-Id': userId, 'X-Auth-Token': authToken, ...more },
      );
    // Here the status is 400 and the reason stands in errorType, while the login above answers
    // with 401 and error.
    expect(await change()).toMatchObject({
      status: 400,
      body: { errorType: 'totp-required', details: { method: 'totp' } },
    });
    const wrong = await change({ 'x-2fa-code': '1', 'x-2fa-method': 'totp' });
    expect(wrong.body.errorType).toBe('totp-invalid');
    // The name was sent along with the refused password and is still the old one: the request
    // fails as a whole.
    expect((await call('POST login', { resume: authToken })).body.data.me.name).toBe('顾安');
    expect((await change({ 'x-2fa-code': '654321', 'x-2fa-method': 'totp' })).status).toBe(200);

    const client = await connect();
    await client.method('login', { resume: authToken });
    // A socket call has no headers, so the code goes in as an argument of the method.
    const reset = (...answer: unknown[]) => client.method('e2e.resetOwnE2EKey', ...answer);
    expect((await reset('')).error).toMatchObject({ error: 'totp-required', details: { method: 'totp' } });
    expect((await reset({ twoFactorCode: '1', twoFactorMethod: 'totp' })).error.error).toBe('totp-invalid');
    expect((await reset({ twoFactorCode: '654321', twoFactorMethod: 'totp' })).result).toBe(true);
  });

  it('is the password for accounts that have no other', async () => {
    await start({ seed: 'empty' });
    const { headers } = await signIn('demo');
    const change = (code: string) =>
      call(
        'POST users.updateOwnBasicInfo',
        { data: { newPassword: 'changed' } },
        { ...headers, 'x-2fa-code': code, 'x-2fa-method': 'password' },
      );
    // A well-formed hash of another password, so that it is refused for its value and not for its
    // form.
    const wrong = createHash('sha256').update('wrong').digest('hex');
    expect((await change(wrong)).body).toMatchObject({
      errorType: 'totp-invalid',
      details: { method: 'password' },
    });
    // The code is the SHA-256 hash of the password, not the password itself.
    expect((await change(digest)).status).toBe(200);
  });
});

it('deletes an account with its direct messages, and leaves its groups an owner', async () => {
  await start();
  const { headers, userId, authToken } = await signIn('second');
  // The rooms are looked at through "demo", since "second" cannot sign in after the deletion.
  const remaining = (await signIn('demo')).headers;
  const listed = async () => (await call('GET rooms.get', undefined, remaining)).body.update;
  const before = await listed();
  // A shared room whose owner is the one about to leave.
  const owned = before.find(({ u, t }: any) => u._id === userId && t !== 'd');

  // Without the confirmation the request fails, and the account is still there for the next line.
  expect((await call('POST users.deleteOwnAccount', {}, headers)).status).toBe(400);
  expect((await call('POST users.deleteOwnAccount', { confirmRelinquish: true }, headers)).status).toBe(200);
  expect((await call('POST login', { resume: authToken })).status).toBe(401);
  const after = await listed();
  // Picks the direct rooms of two that include the deleted user; "demo" sees one before and none
  // after.
  const pairs = (rooms: any[]) => rooms.filter(({ uids }) => uids?.length === 2 && uids.includes(userId));
  expect([pairs(before).length, pairs(after).length]).toEqual([1, 0]);
  const group = after.find(({ _id }: any) => _id === owned._id);
  // Exactly one member fewer: the group has outlived its owner and kept everybody else.
  expect(group.usersCount).toBe(owned.usersCount - 1);
});

it('remembers who invited whom, for a form as the app sends it', async () => {
  await start({ seed: 'empty' });
  const { authToken } = await signIn('demo');
  // These paths take the token and a time in milliseconds as headers, without a user id.
  const headers = { token: authToken, timestamp: String(Date.now()) };
  const parent = async () => (await call('GET /app_v1/member/my_parent', undefined, headers)).body;
  const bind = async (invite: string) => {
    // Written by hand to match what an app sends: CRLF line ends, a blank line before the value,
    // and two more dashes after the last boundary.
    const text = `--form-part\r\nContent-Disposition: form-data; name="invite"\r\n\r\n${invite}\r\n--form-part--\r\n`;
    const type = { 'Content-Type': 'multipart/form-data; boundary=form-part' };
    // The code inside the body, not the HTTP status.
    return (await call('POST /app_v1/member/bind_parent', text, { ...headers, ...type })).body.code;
  };
  expect(await parent()).toEqual({ code: 200, data: { parentUser: null } });
  // "second" came by an invitation of "demo".
  expect([await bind('nobody'), await bind('demo'), await bind('second'), await bind('admin')]).toEqual([
    404, 404, 404, 200,
  ]);
  // The three refused invitations have left no trace: the parent is "admin", the one that was
  // accepted.
  const { user } = await act('demo', 'GET users.info', { username: 'admin' });
  expect((await parent()).data.parentUser.uid).toBe(user._id);
});

test('a member has a team of everybody who came by an invitation, and a code to invite by', async () => {
  await start();
  const { authToken } = await signIn('demo');
  const headers = { token: authToken, timestamp: String(Date.now()) };
  const ask = async (path: string) =>
    (await call(`GET /app_v1/member/${path}`, undefined, headers)).body.data;
  // The 45 include the 13 invited directly; the others came through members of the team.
  expect(await ask('team')).toEqual({ direct_count: 13, team_count: 45 });
  // Ten to a page: 45 members fill four pages, leave 5 for the fifth and none for the sixth.
  const pages = await Promise.all([1, 2, 3, 4, 5, 6].map((page) => ask(`team_list?page=${page}`)));
  expect(pages.map(({ list }) => list.length)).toEqual([10, 10, 10, 10, 5, 0]);
  // Counts distinct ids, so a member listed on two pages would make the number too small.
  expect(new Set(pages.flatMap(({ list }) => list.map(({ uid }: { uid: string }) => uid))).size).toBe(45);
  const { image, url } = await ask('share_info');
  // The links are absolute; only their paths are used, so that the calls reach the server under
  // test.
  const [picture, page] = await Promise.all([image, url].map((at) => call(`GET ${new URL(at).pathname}`)));
  expect(picture?.headers['content-type']).toBe('image/png');
  expect(page?.body).toContain('欢迎加入');
});
