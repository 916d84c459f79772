import { timingSafeEqual } from 'node:crypto';
import type { User } from '../workspace/types';
import { CallError } from './errors';

/** What the user answered when asked for more than the login. */
export interface SecondFactor {
  code: string;
  method: string;
}

/** Accounts with an authenticator app get by with one code, since there is no such app for this server. */
export const AUTHENTICATOR_CODE = '654321';

const authenticator = { method: 'totp', codeGenerated: false, availableMethods: ['totp', 'email'] };
const password = { method: 'password', codeGenerated: false, availableMethods: ['password'] };

/** Accounts with an authenticator app must show its code; all others pass. */
export function requireCode(user: User, given: SecondFactor | undefined, status?: number) {
  if (user.hasAuthenticator) check(given, AUTHENTICATOR_CODE, authenticator, status);
}

/** For calls that change what others have: a user with an authenticator app confirms each with a code. */
export const withCode =
  <C extends { user: User; secondFactor?: SecondFactor }, Rest extends unknown[], Answer>(
    handler: (call: C, ...rest: Rest) => Answer,
  ) =>
  (call: C, ...rest: Rest): Answer => {
    requireCode(call.user, call.secondFactor);
    return handler(call, ...rest);
  };

/** For what a stolen login must not be enough for: the code, or the password where there is none. */
export function requireIdentity(user: User, given: SecondFactor | undefined) {
  if (user.hasAuthenticator) requireCode(user, given);
  else if (user.passwordDigest) check(given, user.passwordDigest, password);
}

function check(
  given: SecondFactor | undefined,
  expected: string,
  details: typeof authenticator,
  status?: number,
) {
  // An answer to another question, kept by the client from an earlier call, is no wrong answer to this one.
  if (!given?.code || !details.availableMethods.includes(given.method)) {
    throw new CallError('totp-required', 'TOTP Required', { status, details });
  }
  const [answer, right] = [Buffer.from(given.code), Buffer.from(expected)];
  if (answer.length !== right.length || !timingSafeEqual(answer, right)) {
    throw new CallError('totp-invalid', 'TOTP Invalid', {
      status,
      details: { ...details, error: 'totp-invalid' },
    });
  }
}
