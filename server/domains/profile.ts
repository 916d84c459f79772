/*
 * Shows user records, suggests user names, and lets users change their own names, password and
 * custom fields. An update keeps a fixed order: names are validated, a new password requires proof
 * of identity, and then names and custom fields are written. `rename` carries changed names into
 * messages, subscriptions, mute lists and direct rooms before it announces them.
 */
import { CallError, refusedPlainly } from '../calls/errors';
import { asRecord } from '../calls/params';
import { requireIdentity } from '../calls/second-factor';
import { endSessions } from '../live/sessions';
import type { User } from '../workspace/types';
import { ownRecord, publicRecord } from '../workspace/user-records';
import { author, digest } from '../workspace/users';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';
import { checkUsername, suggestUsername } from './usernames';

export function addProfile(services: Services) {
  const { calls } = services;

  calls.rest('GET users.getUsernameSuggestion', ({ workspace, user }) => ({
    result: user.username || suggestUsername(workspace, user.name),
  }));

  calls.rest('GET users.info', ({ workspace, user, query }) => {
    const { users, permissions } = workspace;
    // The id takes precedence: the user name is looked at only when the id is missing or unknown.
    const found = users.get(query.get('userId') ?? '') ?? users.named(query.get('username') ?? '');
    if (!found) throw new CallError('error-invalid-user', 'The user does not exist');
    const seesAll = found === user || permissions.allows('view-user-administration', user);
    return { user: seesAll ? ownRecord(found) : publicRecord(found) };
  });

  calls.rest('POST users.updateOwnBasicInfo', ({ workspace, user, token, secondFactor, body }) => {
    const { username, name, newPassword } = asRecord(body.data);
    // Everything is checked before anything is changed.
    if (typeof username === 'string') checkUsername(workspace, username, user._id);
    if (typeof name === 'string' && !name.trim()) throw refusedPlainly('姓名不能为空');
    // An empty password counts as none and changes nothing.
    if (typeof newPassword === 'string' && newPassword) {
      // Stands before the first write of the call, so a refusal here leaves the password and the
      // names as they were.
      requireIdentity(user, secondFactor);
      user.passwordDigest = digest(newPassword);
      endSessions(services, workspace, user, token);
    }
    if (typeof username === 'string' || typeof name === 'string') {
      // `rename` expects both names, so one that was not sent is filled in with its present value.
      rename(services, workspace, user, {
        username: typeof username === 'string' ? username : user.username,
        name: typeof name === 'string' ? name.trim() : user.name,
      });
    }
    const customFields = Object.entries(asRecord(body.customFields));
    if (customFields.length > 0) {
      const given = Object.fromEntries(customFields.map(([key, value]) => [key, String(value)]));
      user.customFields = { ...user.customFields, ...given };
      services.news.ownRecord(user, { customFields: user.customFields });
    }
    return { user: ownRecord(user) };
  });
}

/** Carries new names to every place that shows them. */
function rename(
  { news }: Services,
  workspace: Workspace,
  user: User,
  { username, name }: Pick<User, 'username' | 'name'>,
) {
  // Without a real change nothing is rewritten and nobody is told.
  if (username === user.username && name === user.name) return;
  const { users, rooms, messages } = workspace;
  // Has to be read before the user is renamed, because mute lists hold user names and are searched
  // for the old one below.
  const former = user.username;
  users.rename(user, username);
  user.name = name;
  // Receives nothing but the user, so both names must already be set on it by now.
  messages.renameAuthor(user);
  for (const subscription of rooms.subscriptionsOf(user._id)) {
    subscription.u = author(user);
    const room = rooms.get(subscription.rid);
    if (room?.muted?.includes(former)) {
      // Else whoever takes the free name would be silenced in this one's place.
      room.muted = room.muted.map((name) => (name === former ? username : name));
      news.room(workspace, room);
    }
    if (room?.t !== 'd') continue;
    // Direct rooms are named after their members, so the name is worked out again from all of
    // them. The subscriptions of every member are then sent, not just the one of the renamed user.
    rooms.nameDirect(
      room,
      (room.uids ?? []).flatMap((id) => users.get(id) ?? []),
    );
    rooms.subscriptionsIn(room._id).forEach((changed) => news.subscription(changed));
    news.room(workspace, room);
  }
  news.ownRecord(user, { username, name });
  news.toEveryone('Users:NameChanged', author(user));
}
