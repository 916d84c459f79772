/*
 * Checks who counts as an administrator and which pages get the login. `run` executes the
 * generated script in a context of its own, with a made-up location and a mocked `Meteor`, and
 * returns the tokens that were passed on.
 */
import { runInNewContext } from 'node:vm';

import { canAdminister, loginScript } from './administration';

const SERVER = 'https://chat.example.com';
/**
 * Both kinds of quotes and a backslash: unescaped, they would break the script.
 */
const TOKEN = `a"b'\\c`;

test('the login goes into pages of the server only', () => {
  const script = loginScript(SERVER, TOKEN, `${SERVER}/admin/info`)!;
  const run = (address: string, code = script) => {
    const loginWithToken = jest.fn();
    runInNewContext(code, { location: new URL(address), Meteor: { loginWithToken } });
    return loginWithToken.mock.calls.map(([token]) => token);
  };
  expect(run(SERVER)).toEqual([TOKEN]);
  expect(run('https://elsewhere.example.com')).toEqual([]);
  expect(loginScript(SERVER, TOKEN, 'https://chat.example.com.evil.example/')).toBeUndefined();

  // With a server in a folder, the same origin isn't enough: the path must match too.
  const below = loginScript(`${SERVER}/team`, TOKEN, `${SERVER}/team/admin`);
  expect(run(`${SERVER}/team`, below)).toEqual([TOKEN]);
  expect(run(`${SERVER}/other/admin`, below)).toEqual([]);
});

test('one of the four permissions makes an administrator', () => {
  const permissions = { 'view-statistics': ['admin'], 'edit-message': ['user'] };
  expect(canAdminister(permissions, ['user', 'admin'])).toBe(true);
  expect(canAdminister(permissions, ['user'])).toBe(false);
  expect(canAdminister(permissions)).toBe(false);
});
