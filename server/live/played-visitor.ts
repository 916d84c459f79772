import type { Services } from '../domains/services';
import type { Message, Room } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { post } from './posting';

const THINKING = 800;

/** Has the visitor answer whatever the agent writes, until another agent takes over or all is said. */
export function playVisitor(services: Services, workspace: Workspace, room: Room) {
  const { messages, desk, rooms } = workspace;
  const visitor = desk.visitors.get(room.v?._id ?? '');
  const agent = room.servedBy;
  if (!visitor || !agent) return;
  // A fresh workspace has conversations with the same ids.
  const isOver = () => room.servedBy !== agent || rooms.get(room._id) !== room;

  const stop = services.streams.listen('stream-room-messages', room._id, ([given]) => {
    const message = given as Message;
    if (isOver() || messages.get(message._id) !== message) return stop();
    if (message.u._id !== agent._id || message.t || message.editedAt) return;
    setTimeout(() => {
      if (isOver()) return;
      post(services, workspace, room, visitor, { msg: visitor.answers.shift() ?? '好的，谢谢！' });
    }, THINKING).unref();
  });
}
