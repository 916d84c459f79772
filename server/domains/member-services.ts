/*
 * Serves the invitations between members. Member calls go through asMember, which reads the token
 * and timestamp headers and hands the user on; the outcome is the code inside the body, while the
 * HTTP status stays 200. Each user keeps just the id of their inviter in invitedBy, and teams are
 * worked out from that at every call. The invitation page and its picture ask for no token.
 */
import { toBuffer } from 'qrcode';
import { CallError } from '../calls/errors';
import type { RestCall } from '../calls/registry';
import { json, Reply } from '../calls/reply';
import { webPage } from '../http/web-page';
import type { User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

const TEAM_PAGE = 10;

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
    asMember((user, { users }, { body }) => {
      // An inviter is bound once: as long as that user can be found, the answer is 409.
      if (users.get(user.invitedBy ?? '')) return answer(409);
      const inviter = users.named(String(body.invite));
      // Somebody from the user's own team is refused like an unknown code. Such a bond would close
      // a circle, and teamOf would then call itself without end.
      if (!inviter || isInvitedBy(users, inviter, user)) return answer(404);
      user.invitedBy = inviter._id;
      return answer(200);
    }),
  );

  calls.openRest(
    'GET /app_v1/member/team',
    asMember((user, { users }) =>
      answer(200, { direct_count: invitedBy(users, user).length, team_count: teamOf(users, user).length }),
    ),
  );

  calls.openRest(
    'GET /app_v1/member/team_list',
    asMember((user, { users }, { query }) => {
      // Pages count from 1: page 3 starts at 20 and takes the entries 20 to 29. A missing page
      // counts as 0, and slice(-10, 0) is empty.
      const start = TEAM_PAGE * (Number(query.get('page')) - 1);
      const list = teamOf(users, user).slice(start, start + TEAM_PAGE);
      return answer(200, { list: list.map(({ _id }) => ({ uid: _id })) });
    }),
  );

  calls.openRest(
    'GET /app_v1/member/share_info',
    asMember(({ username }, _, { origin }) => {
      const invitation = `${origin}/invitation/${encodeURIComponent(username)}`;
      return answer(200, { invite: username, url: invitation, image: `${invitation}/code.png` });
    }),
  );

  calls.openRest('GET /invitation/:name', ({ workspace, path }) => {
    const inviter = workspace.users.named(path.name ?? '');
    if (!inviter) throw new CallError('error-not-found', 'Nobody invites by this code', { status: 404 });
    return webPage(
      '欢迎加入 Halvora',
      `<p class="note">您的好友邀请您一起使用 Halvora</p>
<h2>我的邀请码</h2>
<p>${inviter.username}</p>
<h2><a href="/">打开 Halvora</a></h2>`,
    );
  });

  // The QR code holds the address of the page above, the same one that share_info tells.
  calls.openRest('GET /invitation/:name/code.png', async ({ origin, path }) => {
    const code = await toBuffer(`${origin}/invitation/${encodeURIComponent(path.name ?? '')}`, {
      width: 400,
      margin: 1,
    });
    return new Reply(200, { 'Content-Type': 'image/png', 'Cache-Control': 'no-cache' }, code);
  });
}

type Service = (user: User, workspace: Workspace, call: RestCall) => Reply;

const answer = (code: number, data = {}) => json(200, { code, data });

/** The login token alone tells who asks. */
const asMember =
  (service: Service) =>
  (call: RestCall): Reply => {
    const { workspace, headers } = call;
    const user = workspace.users.get(workspace.tokens.holder(String(headers.token)) ?? '');
    // Checked before the user, so a bad timestamp gives 400 whatever the token is. A missing
    // header turns into the text "undefined" and fails as well.
    if (!/^\d+$/.test(String(headers.timestamp))) return answer(400);
    return user ? service(user, workspace, call) : answer(401);
  };

/**
 * Direct invitations only. It goes through all users, and teamOf repeats that for each member it
 * reaches.
 */
const invitedBy = (users: Workspace['users'], { _id }: User) =>
  users.all().filter((user) => user.invitedBy === _id);

/** Those whom a member has invited, each followed by the team that they have made. */
const teamOf = (users: Workspace['users'], user: User): User[] =>
  invitedBy(users, user).flatMap((member) => [member, ...teamOf(users, member)]);

/** Nobody can be invited by themselves, or by somebody whom they have brought in. */
function isInvitedBy(users: Workspace['users'], user: User | undefined, inviter: User): boolean {
  // Climbs from inviter to inviter until it meets the one in question or finds no further user. If
  // A invited B and B invited C, then C leads to B and on to A, which gives true for A. Users are
  // compared as objects, so lookups must return the same object for the same user.
  return (
    user !== undefined && (user === inviter || isInvitedBy(users, users.get(user.invitedBy ?? ''), inviter))
  );
}
