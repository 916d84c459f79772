/*
 * Checks how roles are chosen and matched against permissions; a missing list grants nothing.
 */
import { canAutoTranslate, getUserRoles, isGranted } from './roles';

test('a permission that the server does not know is given to nobody', () => {
  expect(isGranted(undefined, ['admin'])).toBe(false);
  expect(isGranted(['admin', 'owner'], ['user', 'owner'])).toBe(true);
  // The setting is on, so the missing permission alone decides, even for an admin.
  expect(canAutoTranslate({ AutoTranslate_Enabled: true }, {}, ['admin'])).toBe(false);
});

test('while sharing, the roles of the share window’s user decide', () => {
  expect(getUserRoles({ roles: ['admin'] }, { roles: ['user'] })).toEqual(['user']);
  // A share user without a role list doesn't hide the app user's roles.
  expect(getUserRoles({ roles: ['admin'] }, {})).toEqual(['admin']);
});
