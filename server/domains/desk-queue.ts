/*
 * Moves visitors' conversations between the queue and the agents. Taking one calls `serve`;
 * returning or transferring one first calls `release`, then queues it or gives it to somebody
 * else. Calls on a running conversation go through `conversation`, which admits only joined rooms
 * of type "l".
 */
import { isAllowed, joinedRoom } from '../calls/access';
import { notAllowed, refusedPlainly } from '../calls/errors';
import { asRecord } from '../calls/params';
import { endConversation, enqueue, release, serve } from '../live/conversations';
import { isOnDuty } from '../workspace/desk';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/** Visitors' conversations on their way: waiting, with an agent, handed on, over. */
export function addDeskQueue(services: Services) {
  const { calls, news } = services;

  calls.method('livechat:getRoutingConfig', () => ({
    previewRoom: true,
    showConnecting: true,
    showQueue: true,
    showQueueLink: true,
    returnQueue: true,
    autoAssignAgent: false,
  }));

  calls.method('livechat:changeLivechatStatus', ({ user }) => {
    requireAgent(user);
    // Any value other than "available", a missing one included, switches to available.
    user.statusLivechat = user.statusLivechat === 'available' ? 'not-available' : 'available';
    news.ownRecord(user, { statusLivechat: user.statusLivechat });
  });

  calls.rest('GET livechat/inquiries.queued', ({ workspace: { desk }, user }) => {
    requireAgent(user);
    const inquiries = desk.queueOf(user);
    return { inquiries, count: inquiries.length, offset: 0, total: inquiries.length };
  });

  calls.method('livechat:takeInquiry', ({ workspace, user }, id) => {
    if (!isOnDuty(user)) throw notAllowed();
    // The client sends the id of the inquiry rather than of the room, so the values are searched.
    const inquiry = [...workspace.desk.inquiries.values()].find(({ _id }) => _id === id);
    const room = workspace.rooms.get(inquiry?.rid ?? '');
    // An id that is not found gets the same answer as an inquiry that is no longer queued.
    if (!inquiry || !room || inquiry.status !== 'queued') throw refusedPlainly('这位访客已经有人接待了');
    serve(services, workspace, room, user);
    return room;
  });

  calls.method('livechat:returnAsInquiry', ({ workspace, user }, rid) => {
    const room = conversation(workspace, user, rid);
    release(services, workspace, room);
    // Goes back to the queue of the department it already had.
    enqueue(services, workspace, room, room.departmentId);
    return true;
  });

  /** Answers false when nobody could take it. */
  calls.method('livechat:transfer', ({ workspace, user }, given) => {
    const { roomId, userId, departmentId } = asRecord(given);
    const { desk, users } = workspace;
    const room = conversation(workspace, user, roomId);
    if (!isAllowed(workspace, user, room, 'transfer-livechat-guest')) throw notAllowed();
    // A named user wins over a department. An unknown department yields no agents, and so the
    // answer false.
    const ids = userId ? [String(userId)] : (desk.departments.get(String(departmentId))?.agents ?? []);
    const agent = ids
      .flatMap((id) => users.get(id) ?? [])
      .find((user) => isOnDuty(user) && user.status !== 'offline');
    // Decided before the release, so that a failed transfer leaves the conversation where it is.
    // For a department the agent found only proves that somebody is there: the conversation is
    // queued, not handed to that agent.
    if (!agent) return false;
    release(services, workspace, room);
    // The agent did not ask for it, and has to notice.
    if (userId) serve(services, workspace, room, agent, { alert: true, unread: 1 });
    else enqueue(services, workspace, room, String(departmentId));
    return true;
  });

  calls.method('livechat:closeRoom', ({ workspace, user }, rid, comment) => {
    endConversation(services, workspace, conversation(workspace, user, rid), String(comment ?? ''));
    return true;
  });
}

/**
 * Either of the two roles is enough.
 */
export function requireAgent({ roles }: User) {
  if (!roles.includes('livechat-agent') && !roles.includes('livechat-manager')) throw notAllowed();
}

/** One that the caller serves. */
export function conversation(workspace: Workspace, user: User, rid: unknown): Room {
  const { room } = joinedRoom(workspace, user, rid);
  if (room.t !== 'l') throw notAllowed('This is no conversation with a visitor');
  return room;
}
