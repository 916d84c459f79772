/*
 * Checks who may not write in a room, each case laying its changes over a plain user.
 */
import { isReadOnly } from './isReadOnly';

const writer = { username: 'demo', roles: ['user'], postReadonly: ['admin', 'owner'] };

// Archived outweighs even an admin. A room role opens a read-only room only while postReadonly
// names it.
test.each([
  [{}, {}, false],
  [{ archived: true }, { roles: ['admin'] }, true],
  [{ muted: ['demo'] }, {}, true],
  [{ muted: ['second'] }, {}, false],
  [{ ro: true }, {}, true],
  [{ ro: true }, { roles: ['admin'] }, false],
  [{ ro: true, roles: ['owner'] }, {}, false],
  [{ ro: true, roles: ['owner'] }, { postReadonly: undefined }, true],
])('a room with %j and a user with %j: %s', (room, change, expected) => {
  expect(isReadOnly(room, { ...writer, ...change })).toBe(expected);
});
