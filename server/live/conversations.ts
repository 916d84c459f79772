/*
 * Moves the conversations of visitors through their stages: waiting in a queue, served by an
 * agent, released, ended. The room holds who serves it, while an inquiry under the same id holds
 * its place in the queue and lasts until the end of the conversation. Each function changes the
 * workspace and tells connected clients of it, through the queue's stream for inquiries and
 * through news for rooms and subscriptions.
 */
import type { Services } from '../domains/services';
import { newConversation } from '../workspace/conversations';
import { type Inquiry, isOnDuty, type Visitor } from '../workspace/desk';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { playVisitor } from './played-visitor';
import { notification } from './posting';

const QUEUE = 'stream-livechat-inquiry-queue-observer';

/**
 * Listeners are split by department: an inquiry of department "a1" goes to "department/a1", one
 * without a department to "public".
 */
function tellQueue({ streams }: Services, inquiry: Inquiry, type: 'added' | 'changed' | 'removed') {
  const place = inquiry.department ? `department/${inquiry.department}` : 'public';
  streams.emit(QUEUE, place, { ...inquiry, type });
}

/** A visitor writes for the first time, and waits for an agent. */
export function beginConversation(
  services: Services,
  workspace: Workspace,
  visitor: Visitor,
  text: string,
  departmentId?: string,
): Room {
  const room = newConversation(workspace, visitor, text, { departmentId });
  // Relies on newConversation having stored an inquiry under the room's id.
  const inquiry = workspace.desk.inquiries.get(room._id)!;
  // The queue first hears of the inquiry as "ready" and right after with its real status. The
  // first is a copy, so the stored inquiry never holds "ready" because of it.
  tellQueue(services, { ...inquiry, status: 'ready' }, 'added');
  tellQueue(services, inquiry, 'changed');
  const [message] = workspace.messages.inRoom(room._id);
  for (const agent of workspace.users.all()) {
    // Agents are told only if they are on duty and the inquiry is in their queue. The comparison
    // is by identity, so queueOf has to return the stored objects, not copies.
    if (!isOnDuty(agent) || !workspace.desk.queueOf(agent).includes(inquiry)) continue;
    services.news.toUser(agent._id, 'notification', notification(room, room.fname, message!));
  }
  return room;
}

/** The conversation waits, from now on in this department. */
export function enqueue(services: Services, { desk }: Workspace, room: Room, departmentId?: string) {
  // Once a conversation has ended its inquiry is gone, and there is nothing left to queue. One
  // that was taken still has it and can wait again, but its agent is removed only by release.
  const inquiry = desk.inquiries.get(room._id);
  if (!inquiry) return;
  room.departmentId = departmentId;
  // Without a department the former one is overwritten too, so the inquiry moves to the public
  // queue.
  Object.assign(inquiry, { status: 'queued', department: departmentId });
  tellQueue(services, inquiry, 'changed');
}

/** Gives the conversation to an agent, who also looks after its record. */
export function serve(
  services: Services,
  workspace: Workspace,
  room: Room,
  agent: User,
  news: { alert?: boolean; unread?: number } = {},
) {
  const { desk, rooms } = workspace;
  room.servedBy = { _id: agent._id, username: agent.username };
  // The agent becomes a moderator of the room, and the given alert and unread count go straight
  // into the new subscription.
  const subscription = rooms.join(room, agent, { ts: new Date(), roles: ['moderator'], ...news });
  services.news.subscription(subscription, 'inserted');
  services.news.room(workspace, room);
  playVisitor(services, workspace, room);
  const inquiry = desk.inquiries.get(room._id);
  // A room without an inquiry still gets its agent; only the queue has nothing to hear.
  if (!inquiry) return;
  // The inquiry is kept as "taken" and not deleted, so that enqueue can find it if the
  // conversation has to wait again.
  inquiry.status = 'taken';
  tellQueue(services, inquiry, 'changed');
}

/** Takes the conversation from its agent. */
export function release({ news }: Services, { rooms }: Workspace, room: Room) {
  room.servedBy = undefined;
  // Every subscription in the room goes, not just that of the agent who served it.
  for (const subscription of rooms.subscriptionsIn(room._id)) {
    rooms.leave(subscription);
    news.subscription(subscription, 'removed');
  }
}

/** Nobody says anything more, be it that an agent closed the conversation or that the visitor left. */
export function endConversation(services: Services, workspace: Workspace, room: Room, closingComment = '') {
  const { desk } = workspace;
  // Fetched before it is deleted below, because the queue must still be told which inquiry was
  // removed.
  const inquiry = desk.inquiries.get(room._id);
  Object.assign(room, { open: false, closedAt: new Date(), closingComment });
  desk.inquiries.delete(room._id);
  if (inquiry) tellQueue(services, inquiry, 'removed');
  // Comes after the room is marked as closed, so clients that hear of their lost subscription find
  // it closed already.
  release(services, workspace, room);
}
