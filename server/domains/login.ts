/*
 * Signs users in and out, over REST and over sockets. Both login calls go through signIn, which
 * tries a resume token, then an outside login, then name and password, and yields the user with a
 * token; the method also ties these to its session. Logging out revokes the token before the
 * sockets under it are closed.
 */
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import { json } from '../calls/reply';
import { AUTHENTICATOR_CODE, requireCode } from '../calls/second-factor';
import type { User } from '../workspace/types';
import { ownRecord } from '../workspace/user-records';
import { digest } from '../workspace/users';
import type { Workspace } from '../workspace/workspace';
import { findVouchedUser } from './outside-logins';
import type { Services } from './services';

/**
 * 90 days in milliseconds, 7,776,000,000. Added to the present time, it gives the tokenExpires
 * that the login method answers.
 */
const TOKEN_LIFE = 90 * 24 * 60 * 60 * 1000;

/**
 * The same refusal serves for an unknown name, an account without a password and a wrong password,
 * so the answer does not tell which it was.
 */
const refused = () => new CallError(403, 'Unauthorized', { status: 401 });

export function addLogin({ calls, sockets, tell }: Services) {
  calls.openRest('POST login', ({ workspace, body }) => {
    const { user, token } = signIn(workspace, body);
    return json(200, {
      status: 'success',
      data: { userId: user._id, authToken: token, me: ownRecord(user) },
    });
  });

  calls.rest('POST logout', ({ workspace, token }) => {
    workspace.tokens.revoke(token);
    sockets.close(token);
    return json(200, { status: 'success', data: { message: "You've been logged out!" } });
  });

  calls.openMethod('login', ({ workspace, session }, credentials) => {
    if (!session) throw new CallError(400, 'Over REST, sign in with "login"');
    const { user, token, type } = signIn(workspace, credentials);
    session.signIn(user, token);
    return { id: user._id, token, tokenExpires: new Date(Date.now() + TOKEN_LIFE), type };
  });

  calls.method('logout', ({ workspace, session, token }) => {
    workspace.tokens.revoke(token);
    session?.signOut();
    sockets.close(token);
  });

  // Open, since the code may be needed to sign in, and silent on whether there is such an account.
  calls.openRest('POST users.2fa.sendEmailCode', ({ workspace, body }) => {
    const user = findUser(workspace, body.emailOrUsername);
    if (user?.hasAuthenticator) tell(`Code for ${user.username}: ${AUTHENTICATOR_CODE}`);
    return {};
  });
}

interface Login {
  user: User;
  token: string;
  type: 'resume' | 'password' | 'outside';
}

/** A token signs in again with itself; a password gets a new token. */
function signIn(workspace: Workspace, credentials: unknown): Login {
  const given = asRecord(credentials);
  if (typeof given.resume === 'string') {
    const user = workspace.users.get(workspace.tokens.holder(given.resume) ?? '');
    if (user) return { user, token: given.resume, type: 'resume' };
    // A resume text that leads to no user ends here; a password beside it is not tried.
    throw new CallError(403, "You've been logged out by the server. Please log in again.", { status: 401 });
  }
  // A code comes beside the password, or wrapped around the first try's credentials.
  const { login, code = given.code } = asRecord(given.totp);
  // Given { totp: { login, code } }, the code is the inner one; given { user, password, code }, it
  // is the one beside the password.
  const secondFactor = typeof code === 'string' ? { code, method: 'totp' } : undefined;
  const vouched = findVouchedUser(workspace, login ? asRecord(login) : given);
  if (vouched) {
    requireCode(vouched.user, secondFactor, 401);
    // Spent only once the code has passed, so a first try without the code does not use up the
    // outside login.
    vouched.spend();
    return { user: vouched.user, token: workspace.tokens.issue(vouched.user._id), type: 'outside' };
  }
  const { user: name, username = name, password } = login ? asRecord(login) : given;
  const user = findUser(workspace, username);
  // The stored digest must exist before the two are compared: an unusable password gives
  // undefined, which would otherwise equal the missing digest of an account that has none.
  if (!user?.passwordDigest || passwordDigest(password) !== user.passwordDigest) throw refused();
  requireCode(user, secondFactor, 401);
  return { user, token: workspace.tokens.issue(user._id), type: 'password' };
}

/** Over REST a name or e-mail address comes as it is, over a socket inside a record. */
function findUser({ users }: Workspace, given: unknown): User | undefined {
  const { username, email } = asRecord(given);
  const name = typeof given === 'string' ? given : (username ?? email);
  // The user name is tried before the e-mail address, and anything but text finds nobody.
  return typeof name === 'string' ? (users.named(name) ?? users.withEmail(name)) : undefined;
}

/**
 * Plain text is digested here. A record must bring its own SHA-256 digest, in capitals or not;
 * anything else gives undefined.
 */
function passwordDigest(given: unknown): unknown {
  if (typeof given === 'string') return digest(given);
  const { digest: sent, algorithm } = asRecord(given);
  return algorithm === 'sha-256' && typeof sent === 'string' ? sent.toLowerCase() : undefined;
}
