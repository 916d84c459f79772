import type { UnreadCounts } from '@/store/types';

export type TabName = Exclude<keyof UnreadCounts, 'all'>;

/** The tabs from start to end: the store's selected index counts in this order. */
export const TABS = ['direct', 'teams', 'channels', 'discussions'] as const satisfies TabName[];

export type Tabs<Room> = Record<TabName, Room[]>;

type ListedRoom = {
  rid: string;
  t: string;
  f?: boolean | null;
  prid?: string | null;
  teamMain?: boolean | null;
  uids?: string[] | null;
  unread?: number | null;
};

/** Every member of the server is in it, so it belongs to no tab. */
const EVERYBODYS_ROOM = 'GENERAL';

function belongsTo(tab: TabName, { rid, t, prid, teamMain, uids }: ListedRoom): boolean {
  switch (tab) {
    case 'teams':
      return !!teamMain;
    case 'discussions':
      return !!prid;
    case 'channels':
      return (t === 'c' || t === 'p') && rid !== EVERYBODYS_ROOM && !prid && !teamMain;
    case 'direct':
      // A room with oneself alone has one member.
      return t === 'd' && uids?.length !== 1 && !prid && !teamMain;
  }
}

/** Shares the rooms out among the tabs, favourites first, each part in the order given. */
export function shareOut<Room extends ListedRoom>(rooms: Room[], roles: string[]): Tabs<Room> {
  // Agents have their conversations with visitors elsewhere.
  const shown = roles.includes('livechat-agent') ? rooms.filter(({ t }) => t !== 'l') : rooms;
  const inOrder = [...shown.filter(({ f }) => f), ...shown.filter(({ f }) => !f)];
  const pick = (tab: TabName) => inOrder.filter((room) => belongsTo(tab, room));
  return {
    direct: pick('direct'),
    teams: pick('teams'),
    channels: pick('channels'),
    discussions: pick('discussions'),
  };
}

const calculateUnread = (rooms: ListedRoom[]) => rooms.reduce((sum, { unread }) => sum + (unread ?? 0), 0);

export function countUnread(tabs: Tabs<ListedRoom>): UnreadCounts {
  const counts = {
    direct: calculateUnread(tabs.direct),
    teams: calculateUnread(tabs.teams),
    channels: calculateUnread(tabs.channels),
    discussions: calculateUnread(tabs.discussions),
  };
  return { ...counts, all: TABS.reduce((sum, tab) => sum + counts[tab], 0) };
}

/** The rooms that have passed others on their way up. Those that only make room for them are not among them. */
export function findRisen<Room extends { rid: string }>(before: Room[], after: Room[]): Set<string> {
  const places = new Map(before.map(({ rid }, index) => [rid, index]));
  const risen = new Set<string>();
  let highest = Infinity;
  for (const { rid } of [...after].reverse()) {
    const place = places.get(rid) ?? Infinity;
    if (place > highest) risen.add(rid);
    else highest = place;
  }
  return risen;
}
