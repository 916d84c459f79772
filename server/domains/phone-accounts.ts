/*
 * Sends codes to mobile numbers and uses them for login, registration and password reset; a
 * carrier token is a second way to log in. Both logins meet in `enter`, which finds or creates the
 * account and issues a token. The calls that rely on a code check it early but spend it only after
 * their remaining checks have passed, so a request refused in between does not spend it.
 */
import { refusedPlainly } from '../calls/errors';
import { endSessions } from '../live/sessions';
import { PHONE_CODE } from '../workspace/phone-codes';
import type { User } from '../workspace/types';
import { ownRecord, publicRecord } from '../workspace/user-records';
import { digest } from '../workspace/users';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';
import { suggestUsername } from './usernames';

const CARRIER_TOKEN = /^carrier-(1\d{10})$/;
const SHORTEST_PASSWORD = 6;

/** Signing in, registering and resetting the password with a mobile number. */
export function addPhoneAccounts({ calls, sockets, tell }: Services) {
  calls.openRest('POST sms.sent', ({ workspace, body }) => {
    const phone = phoneIn(body);
    // With a code, the call asks whether that is the one sent before.
    if (body.code !== undefined) {
      // The code is checked but not spent, so the same one can accompany the login, registration
      // or reset that follows.
      workspace.phoneCodes.check(phone, body.code);
      return {};
    }
    workspace.phoneCodes.send(phone);
    tell(`Code for ${phone}: ${PHONE_CODE}`);
    return {};
  });

  calls.openRest('POST mobile.login', ({ workspace, body }) => {
    const phone = phoneIn(body);
    workspace.phoneCodes.check(phone, body.code);
    // `enter` throws for an account with an authenticator, so the spending below is reached only
    // once a token has been issued.
    const answer = enter(workspace, phone);
    workspace.phoneCodes.spend(phone);
    return answer;
  });

  // The carrier's token would be exchanged for the number at the carrier; here it names the number itself.
  calls.openRest('POST mobile.token', ({ workspace, body }) => {
    // The capture group holds the eleven digits after the prefix. Any other text gives undefined
    // and is refused.
    const phone = CARRIER_TOKEN.exec(String(body.token))?.[1];
    if (!phone) throw refusedPlainly('本机号码验证失败，请使用其它方式登录');
    return enter(workspace, phone);
  });

  calls.openRest('POST users.registerByMobile', ({ workspace, body }) => {
    const { users, phoneCodes } = workspace;
    const phone = phoneIn(body);
    const name = String(body.name ?? '').trim();
    if (!name) throw refusedPlainly('请输入姓名');
    const passwordDigest = newPassword(body.pass);
    // Comes before the number is looked up, so only someone with a valid code learns whether the
    // number is registered.
    phoneCodes.check(phone, body.code);
    if (users.withPhone(phone)) throw refusedPlainly('该手机号已注册，请直接登录');
    phoneCodes.spend(phone);
    const user = users.add({ username: suggestUsername(workspace, name), name, phone, passwordDigest });
    return { user: publicRecord(user) };
  });

  calls.openRest('POST users.resetPassword', ({ workspace, body }) => {
    const { users, phoneCodes } = workspace;
    const phone = phoneIn(body);
    // The length is judged first, then the repetition, and both before the code, so a mistyped
    // password is reported without touching the code.
    const passwordDigest = newPassword(body.password);
    if (body.password !== body.confirmPassword) throw refusedPlainly('两次输入的密码不一致');
    phoneCodes.check(phone, body.code);
    const user = users.withPhone(phone);
    if (!user) throw refusedPlainly('该手机号尚未注册');
    // The app looks for these words.
    if (user.passwordDigest === passwordDigest) throw refusedPlainly('password same as current');
    phoneCodes.spend(phone);
    user.passwordDigest = passwordDigest;
    endSessions({ sockets }, workspace, user);
    return {};
  });
}

function phoneIn({ mobile }: Record<string, unknown>): string {
  if (typeof mobile === 'string' && /^1\d{10}$/.test(mobile)) return mobile;
  throw refusedPlainly('请输入正确的手机号');
}

function newPassword(given: unknown): string {
  if (typeof given === 'string' && given.length >= SHORTEST_PASSWORD) return digest(given);
  throw refusedPlainly(`密码至少需要 ${SHORTEST_PASSWORD} 位`);
}

/** Whoever holds a number that is not known yet gets a new account, which still needs a user name. */
function enter(workspace: Workspace, phone: string) {
  const user = workspace.users.withPhone(phone) ?? newcomer(workspace, phone);
  // The phone routes ask for no second factor, so accounts that have one are turned away before a
  // token is issued.
  if (user.hasAuthenticator) throw refusedPlainly('该账号已开启双重认证，请使用密码登录');
  return { userId: user._id, authToken: workspace.tokens.issue(user._id), me: ownRecord(user) };
}

/**
 * The last four digits make up the provisional name: a number ending in 5678 becomes 用户5678.
 */
const newcomer = ({ users }: Workspace, phone: string): User =>
  users.add({ username: '', name: `用户${phone.slice(-4)}`, phone });
