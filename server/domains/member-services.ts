import type { RestCall } from '../calls/registry';
import { json, type Reply } from '../calls/reply';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/**
 * The operator's own web server, which keeps who invited whom. It answers every call with a code of its own;
 * 200 is success. A member's user name serves as the invite code.
 */
export function addMemberServices({ calls }: Services) {
  calls.openRest(
    'GET /app_v1/member/my_parent',
    asMember((user, { users }) => {
      const inviter = users.get(user.invitedBy ?? '');
      return answer(200, { parentUser: inviter ? { uid: inviter._id } : null });
    }),
  );

  calls.openRest(
    'POST /app_v1/member/bind_parent',
    asMember((user, { users }, { invite }) => {
      if (users.get(user.invitedBy ?? '')) return answer(409);
      const inviter = users.named(String(invite));
      if (!inviter || isInvitedBy(users, inviter, user)) return answer(404);
      user.invitedBy = inviter._id;
      return answer(200);
    }),
  );
}

type Service = (user: User, workspace: Workspace, body: Record<string, unknown>) => Reply;

const answer = (code: number, data = {}) => json(200, { code, data });

/** The login token alone tells who asks. */
const asMember =
  (service: Service) =>
  ({ workspace, headers, body }: RestCall): Reply => {
    const user = workspace.users.get(workspace.tokens.holder(String(headers.token)) ?? '');
    if (!/^\d+$/.test(String(headers.timestamp))) return answer(400);
    return user ? service(user, workspace, body) : answer(401);
  };

/** Nobody can be invited by themselves, or by somebody whom they have brought in. */
function isInvitedBy(users: Workspace['users'], user: User | undefined, inviter: User): boolean {
  return (
    user !== undefined && (user === inviter || isInvitedBy(users, users.get(user.invitedBy ?? ''), inviter))
  );
}
