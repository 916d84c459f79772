/*
 * Compares the device with the server once things have settled and answers with the first
 * difference, or undefined if there is none. `check` goes from coarse to fine: which rooms are
 * stored and shown, then the fields of each row, the order, the sum of unread and finally drafts
 * and reading. The sequence matters, since later comparisons look up rooms and members that the
 * earlier ones have shown to exist.
 */
import { store } from '@/store';
import type { Failure } from '@/sync/models/chance';

import type { Room } from './Server';
import type { World } from './steps';

const TABS = ['direct', 'teams', 'channels', 'discussions'] as const;

/**
 * The order of the questions decides: `team` and `disc` are both of kind `p`, yet go to teams and
 * discussions, while `priv` falls through to channels.
 */
const tabOf = ({ t, teamMain, prid }: Room) => {
  if (teamMain) return 'teams';
  if (prid) return 'discussions';
  return t === 'd' ? 'direct' : 'channels';
};

/**
 * The later of the room's last message and the user's own last one. A room without any message
 * counts from its creation. The user must be a member.
 */
const activity = ({ server }: World, { _id, lm, ts }: Room) =>
  Math.max(+(lm ?? ts), +(server.members.get(_id)!.lr ?? 0));

/** What the list should show, from top to bottom. */
function findListed(world: World): Room[] {
  const { members, rooms } = world.server;
  // As 1 or 0, so that the difference sorts favourites first and `||` turns to activity only
  // between equals. A favourite last active at 9:00 stands above another room active at 10:00.
  const isFavourite = ({ _id }: Room) => Number(members.get(_id)!.f);
  return [...members.values()]
    .map(({ rid }) => rooms.get(rid)!)
    .filter(({ _id, archived }) => members.get(_id)!.open && !archived)
    .sort((a, b) => isFavourite(b) - isFavourite(a) || activity(world, b) - activity(world, a));
}

async function checkRow(world: World, room: Room): Promise<Failure | undefined> {
  const { server, device } = world;
  const row = (await device.row(room._id))!;
  const member = server.members.get(room._id)!;
  // Both sides are brought to plain values, as `!==` would find two equal dates or arrays
  // different. `!!` is needed because the server leaves out flags that are false, so the row may
  // have no value there.
  const pairs: Record<string, [here: unknown, there: unknown]> = {
    'last message': [row.lastMessage?._id, room.lastMessage?._id],
    'text of the last message': [row.lastMessage?.msg, room.lastMessage?.msg],
    ...(!server.fresh.has(room._id) && { time: [+row.roomUpdatedAt, activity(world, room)] }),
    name: [row.name, member.name],
    'full name': [row.fname, member.fname],
    kind: [row.t, member.t],
    favourite: [!!row.f, member.f],
    switch: [!!row.muteGroupMentions, !!member.muteGroupMentions],
    unread: [row.unread, member.unread],
    mentions: [row.userMentions, member.userMentions],
    'mentions of all': [row.groupMentions, member.groupMentions],
    'unread threads': [(row.tunread ?? []).join(), member.tunread.join()],
    'bold name': [!!row.alert, member.alert],
    topic: [row.topic ?? undefined, room.topic],
    'read only': [!!row.ro, !!room.ro],
    'members of a conversation': [(row.uids ?? []).join(), (room.uids ?? []).join()],
    'read until': [+row.ls, +member.ls],
  };
  for (const [name, [here, there]] of Object.entries(pairs)) {
    if (here !== there)
      return { kind: `wrong: ${name}`, detail: `${room._id} device: ${here}; server: ${there}` };
  }
  return undefined;
}

/** What the user has read, or typed, is known to be. */
async function checkUse({ server, device }: World): Promise<Failure | undefined> {
  for (const [rid, text] of device.drafts) {
    const row = await device.row(rid);
    // A draft in a room the user is no longer in does not count as lost.
    if (server.members.has(rid) && row?.draftMessage !== text)
      return { kind: 'draft lost', detail: `${rid} ${text}: ${row?.draftMessage}` };
  }
  const open = server.members.get(device.openRoom ?? '');
  const stored = await device.context.database.get('messages').query().fetchIds();
  // Unread is only held against the device if it has stored every message of the open room;
  // otherwise there may be some the user could not see yet.
  const isWhole = open && server.in(open.rid).every(({ _id }) => stored.includes(_id));
  if (open?.unread && isWhole && !device.history?.failure)
    return { kind: 'open and up to date, but stays unread', detail: open.rid };
  for (const [rid, ts] of device.seen) {
    const unread = server.members.get(rid)?.unread;
    // With the room seen until 10:00, a message of 10:02 explains an unread count; without a later
    // message the count is wrong.
    if (unread && !server.in(rid).some((each) => +each.ts > +ts))
      return { kind: 'seen, but stays unread', detail: `${rid} ${unread}` };
  }
  return undefined;
}

/** Answers the first thing in which the device differs from the server. */
export async function check(world: World): Promise<Failure | undefined> {
  const { server, device } = world;
  const ids = (await device.rows()).map(({ id }) => id);
  // Rows are stored under the room's id, the key of `members`, so the two can be compared
  // directly.
  const stranger = ids.find((id) => !server.members.has(id));
  if (stranger) return { kind: 'stored, but the user is no member', detail: stranger };

  const { tabs } = device.shown ?? {};
  if (!tabs) return { kind: 'nothing shown', detail: '' };
  const listed = findListed(world);
  const shown = TABS.flatMap((tab) => tabs[tab].map(({ rid }) => rid));
  const missing = listed.find(({ _id }) => !shown.includes(_id));
  if (missing)
    return {
      kind: `missing in the list${ids.includes(missing._id) ? '' : ', and not stored'}`,
      detail: missing._id,
    };
  // Also guards the comparison of order below, which looks up the room and membership of each id
  // shown.
  const extra = shown.find((rid) => !listed.some(({ _id }) => _id === rid));
  if (extra) return { kind: 'still in the list', detail: extra };
  for (const room of listed) {
    const wrong = await checkRow(world, room);
    if (wrong) return wrong;
  }
  // A single fresh room among those listed leaves the order of all tabs unchecked, as its place
  // follows the device's clock and not the server's times.
  for (const tab of listed.some(({ _id }) => server.fresh.has(_id)) ? [] : TABS) {
    const here = tabs[tab].map(({ rid }) => rid);
    const there = listed.flatMap((room) => (tabOf(room) === tab ? room._id : []));
    // Of two with news of the same moment either may come first.
    const timesOf = (rids: string[]) => rids.map((rid) => activity(world, server.rooms.get(rid)!)).join();
    if (timesOf(here) !== timesOf(there))
      return { kind: 'wrong order', detail: `${tab} device: ${here}; server: ${there}` };
  }
  // Hidden and archived rooms are not in `listed`, so their unread messages must not be part of
  // the device's sum.
  const sum = listed.reduce((all, { _id }) => all + server.members.get(_id)!.unread, 0);
  const { all } = store.getState().unreadNumber;
  if (all !== sum) return { kind: 'wrong sum of unread', detail: `device: ${all}; server: ${sum}` };
  return checkUse(world);
}
