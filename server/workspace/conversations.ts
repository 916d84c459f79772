/*
 * Enters a visitor at the desk, opens a room, posts the first message there and queues an inquiry
 * under the room's id, all with one time.
 */
import type { Visitor } from './desk';
import { stableId } from './ids';
import type { Room } from './types';
import type { Workspace } from './workspace';

/** A visitor's conversation as it stands in the queue, with the first thing the visitor wrote. */
export function newConversation(
  { desk, rooms, messages }: Workspace,
  visitor: Visitor,
  text: string,
  { departmentId, ts = new Date() }: Pick<Partial<Room>, 'departmentId' | 'ts'> = {},
): Room {
  const { _id, username, name, status } = visitor;
  const v = { _id, username, status };
  desk.visitors.set(_id, visitor);
  // The id derives from the visitor's alone, so a second conversation of the same visitor would
  // get the same one.
  const room = rooms.create(visitor, {
    _id: stableId('conversation', _id),
    t: 'l',
    ts,
    name,
    fname: name,
    v,
    departmentId,
    open: true,
    tags: [],
    livechatData: {},
  });
  messages.post(room, visitor, { _id: stableId('message', room._id), msg: text, ts });
  desk.inquiries.set(room._id, {
    _id: stableId('inquiry', room._id),
    rid: room._id,
    t: 'l',
    name,
    ts,
    status: 'queued',
    department: departmentId,
    v,
  });
  return room;
}
