import { setTimeout as wait } from 'node:timers/promises';
import type { Services } from '../domains/services';
import { post } from '../live/posting';
import { stableId } from '../workspace/ids';
import type { Message, Room, User } from '../workspace/types';
import { author } from '../workspace/users';
import type { Workspace } from '../workspace/workspace';

const TICK = 10;
const MINUTE = 60_000;
const words = [
  '收到',
  '好的，我看一下',
  '下午三点前给你',
  '这批已经出库',
  '客户说谢谢',
  '明天上午再对一遍数字',
];

export interface Burst {
  count: number;
  /** Milliseconds over which the messages are spread. */
  over: number;
  text: string;
}

/** Posts messages whose texts end with 1, 2, 3 and so on. */
export async function postBurst(
  services: Services,
  workspace: Workspace,
  room: Room,
  sender: User,
  { count, over, text }: Burst,
) {
  const begin = Date.now();
  const ids: string[] = [];
  while (ids.length < count) {
    const due = over > 0 ? Math.ceil(((Date.now() - begin + 1) / over) * count) : count;
    while (ids.length < Math.min(due, count)) {
      ids.push(post(services, workspace, room, sender, { msg: `${text} ${ids.length + 1}` })._id);
    }
    if (ids.length < count) await wait(TICK);
  }
  return { ids };
}

/** Gives a room a long past: one message a minute before all that it holds. Nobody is told. */
export function fillWithHistory({ rooms, messages, users }: Workspace, rid: string, count: number) {
  const room = rooms.get(rid);
  if (!room) throw new Error(`There is no room "${rid}"`);
  const members = rooms.subscriptionsIn(room._id).flatMap(({ u }) => users.get(u._id) ?? []);
  const authors = members.map(author);
  const first = messages.inRoom(room._id)[0]?.ts ?? new Date();
  // Shared by all, since there may be very many of them.
  const none: never[] = [];
  const older = Array.from({ length: count }, (_, index): Message => {
    const ts = new Date(first.getTime() - (count - index) * MINUTE);
    return {
      _id: stableId('history', room._id, first.getTime(), index),
      rid: room._id,
      msg: `${words[index % words.length]} ${index + 1}`,
      ts,
      _updatedAt: ts,
      u: authors[Math.floor(index / 3) % authors.length] ?? room.u,
      mentions: none,
      channels: none,
    };
  });
  messages.prepend(room, older);
  return { total: messages.inRoom(room._id).length };
}
