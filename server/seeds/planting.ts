import { stableId } from '../workspace/ids';
import type { Message, Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { accountNames, DAY } from './accounts';
import { pictures } from './pictures';
import { findRecording } from './recordings';
import type { Entry } from './script';

const MINUTE = 60_000;

export interface RoomPlan {
  /** Short Latin name; direct messages use it for their id only. */
  name: string;
  /** In place of the one made of the name. */
  id?: string;
  fname?: string;
  t: Room['t'];
  /** The first one made the room. */
  members: string[];
  details?: Partial<
    Pick<
      Room,
      | 'topic'
      | 'description'
      | 'announcement'
      | 'ro'
      | 'broadcast'
      | 'encrypted'
      | 'teamId'
      | 'teamMain'
      | 'teamDefault'
    >
  >;
  /** Name of the room that this discussion belongs to. */
  parent?: string;
  favouriteOf?: string[];
  joinCode?: string;
}

export const roomId = (name: string) => stableId('room', name);

export function findPerson(workspace: Workspace, username: string): User {
  const user = workspace.users.named(username);
  if (!user) throw new Error(`The seed has no person "${username}"`);
  return user;
}

function plantRoom(workspace: Workspace, plan: RoomPlan, ts: Date): Room {
  const { rooms } = workspace;
  const people = plan.members.map((username) => findPerson(workspace, username));
  const [creator] = people;
  if (!creator) throw new Error(`Room "${plan.name}" needs a member`);
  const given = { ts, ...plan.details, ...(plan.parent && { prid: roomId(plan.parent) }) };
  const id = plan.id ?? roomId(plan.name);
  let room: Room;
  if (plan.t === 'd') room = rooms.createDirect(people, people.length > 2 ? { ...given, _id: id } : given);
  else {
    room = rooms.create(creator, { ...given, _id: id, t: plan.t, name: plan.name, fname: plan.fname });
    for (const person of people) rooms.join(room, person);
  }
  if (plan.joinCode) rooms.protect(room, plan.joinCode);
  for (const subscription of rooms.subscriptionsIn(room._id)) {
    subscription._id = stableId('subscription', room._id, subscription.u._id);
    subscription.f = plan.favouriteOf?.includes(subscription.u.username) ?? false;
  }
  return room;
}

/** A room that was made just before its first message. */
export function plantTalkingRoom(workspace: Workspace, plan: RoomPlan, entries: Entry[]): Room {
  const [first] = entries;
  const begin = first && 'ts' in first ? first.ts.getTime() : Date.now() - 30 * DAY;
  const room = plantRoom(workspace, plan, new Date(begin - MINUTE));
  plantConversation(workspace, room, entries);
  return room;
}

/** As if somebody had not looked into the room for its last messages. */
export function leaveUnread({ rooms, messages }: Workspace, room: Room, username: string, count: number) {
  const subscription = rooms.subscriptionsIn(room._id).find(({ u }) => u.username === username);
  const first = messages.inRoom(room._id).at(-count);
  if (!subscription || !first) return;
  const seen = new Date(first.ts.getTime() - 1);
  Object.assign(subscription, { unread: count, alert: true, ls: seen });
}

/** Posts a conversation as if it had happened, so that all counts come out as the server's rules make them. */
function plantConversation(workspace: Workspace, room: Room, entries: Entry[]) {
  const { messages, rooms } = workspace;
  const members = rooms.subscriptionsIn(room._id);
  let last: Message | undefined;
  let thread: Message | undefined;
  let readUpTo: Date | undefined;

  /** What stands at the time itself would count as unread. */
  const markRead = (readers: Subscription[], last: Date) =>
    readers.forEach((subscription) => messages.markRead(subscription, new Date(last.getTime() + 1)));

  for (const [index, entry] of entries.entries()) {
    if (entry.kind === 'unread') {
      readUpTo = last?.ts ?? room.ts;
      markRead(members, readUpTo);
    } else if (entry.kind === 'pin') {
      if (last) last.pinned = true;
    } else if (entry.kind === 'edited') {
      if (last) messages.edit(last, last.msg, findPerson(workspace, last.u.username), last.ts);
    } else if (entry.kind === 'reaction') {
      if (last) last.reactions = { ...last.reactions, [entry.emoji]: { usernames: entry.who } };
    } else {
      const _id = stableId('message', room._id, index);
      const author = findPerson(workspace, entry.who);
      if (entry.kind === 'system') {
        last = messages.post(room, author, { _id, ts: entry.ts, t: entry.type, ...systemText(entry) });
      } else {
        const tmid = entry.inThread ? thread?._id : undefined;
        const file = entry.file && attachFile(workspace, room, author, entry.file, entry.text, _id);
        last = messages.post(room, author, {
          _id,
          ts: entry.ts,
          msg: file ? '' : entry.quotes && last ? quote(room, last) + entry.text : entry.text,
          ...file,
          ...(tmid && { tmid, tshow: entry.isShown }),
        });
      }
      if (!last.tmid) thread = last;
    }
  }
  // Colleagues have read everything; the accounts to sign in with find something new.
  const read = readUpTo ? members.filter(({ u }) => !accountNames.includes(u.username)) : members;
  markRead(read, room.lm ?? room.ts);
}

/** Clients quote with a link that shows no text of its own. */
const quote = ({ name }: Room, { _id }: Message) =>
  `[ ](https://chat.qimu.example/channel/${name}?msg=${_id}) `;

/** A discussion is announced by a message that leads to its room. */
function systemText({ type, text }: { type: string; text: string }): { msg: string; drid?: string } {
  if (type !== 'discussion-created') return { msg: text };
  const [name = '', title = ''] = text.split(' ');
  return { msg: title, drid: roomId(name) };
}

function attachFile(
  workspace: Workspace,
  room: Room,
  sender: User,
  name: string,
  description: string,
  messageId: string,
): Pick<Message, 'file' | 'attachments'> {
  const file = findRecording(name) ?? { type: 'image/png', ...pictures(name) };
  const _id = stableId('upload', messageId);
  const upload = workspace.uploads.add(room, sender, { _id, ...file });
  return {
    file: { _id, name: upload.name, type: upload.type },
    attachments: [workspace.uploads.attachment(upload, description)],
  };
}
