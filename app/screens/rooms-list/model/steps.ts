import type { SubscriptionRecord } from '@/database';
import { isRead } from '@/lib/rooms';
import { keepDraft } from '@/screens/room/composer/drafts';
import { markUnread } from '@/screens/room/messageActions/acts';
import { store } from '@/store';
import { leaveRoom } from '@/store/actions/room';
import { APP_STATE } from '@/store/actionTypes';
import { sendMessage } from '@/sync/messages';
import { getMessageById } from '@/sync/messages/lookups';
import type { Chance, Step } from '@/sync/models/chance';
import { live, pass } from '@/sync/models/clock';
import { mockDisk } from '@/sync/models/oneDevice/around';
import { LATENCY, LI, ME, MINUTE, type Mode, MODES } from '@/sync/models/oneDevice/BaseServer';
import { saveNotificationPreference } from '@/sync/rooms/notificationPreferences';

import { hideChannel, refreshRooms, toggleFav, toggleRead } from '../roomActions';
import { storeBeside } from './Beside';
import type { Device } from './Device';
import type { Server } from './Server';

export type Settings = {
  /** How long a live event takes, and how much longer one of a room. */
  lag: number;
  apart: number;
  /** How far the server's clock is ahead of the device's. */
  skew: number;
  /** How late the server begins to tell of changes. */
  hearing: number;
  /**
   * The ordinary moment after which all must be right. "patience" is two minutes with the connection up; "none" is for
   * sequences in which no call failed.
   */
  moment: 'reconnect' | 'restart' | 'patience' | 'none';
};

export type World = { server: Server; device: Device };

/** Goes on without waiting, as the user does. */
const go = (job: Promise<unknown>) => void job.catch(() => {});

const moveApp = (type: string) => void store.dispatch({ type } as never);

/** A press on a row takes what the row shows. */
async function press({ device }: World, rid: string, act: (row: SubscriptionRecord) => Promise<unknown>) {
  const row = await device.row(rid);
  if (row?.open && !row.archived) go(act(row));
}

const findHead = ({ server }: World, rid: string) => server.in(rid).findLast(({ tmid }) => !tmid);

/** In a room: by others, or by the user on another device. */
const ELSEWHERE: Record<string, (world: World, rid: string) => unknown> = {
  say: ({ server }, rid) => server.post(rid, LI),
  mention: ({ server }, rid) => server.post(rid, LI, {}, 'user'),
  all: ({ server }, rid) => server.post(rid, LI, {}, 'all'),
  /** Under an id that no device can store. */
  odd: ({ server }, rid) => server.post(rid, LI, { _id: `${server.in(rid).at(-1)?._id}\0${server.count}` }),
  /** The server's clock is ahead for a moment. */
  ahead: ({ server }, rid) => server.postAhead(rid, 90 * MINUTE),
  reply(world, rid) {
    const head = findHead(world, rid);
    if (head) world.server.post(rid, LI, { tmid: head._id });
  },
  edit({ server }, rid) {
    const message = server.in(rid).at(-1);
    if (message) server.edit(message);
  },
  del({ server, device }, rid) {
    const message = server.in(rid).at(-1);
    if (!message) return;
    device.seen.delete(rid);
    server.remove(message);
  },
  own: ({ server }, rid) => server.members.has(rid) && server.post(rid, ME),
  readelse: ({ server }, rid) => server.read(rid),
  unreadelse(world, rid) {
    if (!findHead(world, rid)) return;
    world.device.seen.delete(rid);
    world.server.unread(rid);
  },
  favelse: ({ server }, rid) => server.mark(rid, { f: !server.members.get(rid)?.f }),
  switchelse: ({ server }, rid) =>
    server.mark(rid, { muteGroupMentions: !server.members.get(rid)?.muteGroupMentions }),
  hideelse: ({ server }, rid) => server.mark(rid, { open: false, alert: false }),
  threadelse: ({ server }, rid) => server.readThread(server.members.get(rid)?.tunread[0] ?? ''),
  rename({ server }, rid) {
    const name = `name${++server.count}`;
    server.change(rid, { name, fname: name }, { name, fname: name });
  },
  topic: ({ server }, rid) => server.change(rid, { topic: `${++server.count}` }),
  kind({ server }, rid) {
    const t = server.rooms.get(rid)?.t === 'c' ? 'p' : 'c';
    if (server.rooms.get(rid)?.t !== 'd') server.change(rid, { t }, { t });
  },
  archive({ server }, rid) {
    const room = server.rooms.get(rid);
    if (!room || room.t === 'd') return;
    server.change(rid, { archived: !room.archived }, { open: !!room.archived, alert: false });
  },
  kick({ server, device }, rid) {
    server.leave(rid);
    device.drafts.delete(rid);
  },
  join: ({ server }, rid) => server.join(rid),
  erase({ server, device }, rid) {
    device.drafts.delete(rid);
    server.erase(rid);
  },
};

/** In a room, on the device. */
const HERE: typeof ELSEWHERE = {
  open: ({ device }, rid) => device.open(rid),
  beside: ({ server }, rid) => (mockDisk.failures ? undefined : storeBeside(server, rid)),
  switch: (world, rid) =>
    press(world, rid, (row) =>
      saveNotificationPreference(world.device.context, row, 'muteGroupMentions', !row.muteGroupMentions),
    ),
  fav: (world, rid) => press(world, rid, ({ f }) => toggleFav(rid, !!f)),
  read: (world, rid) => press(world, rid, (row) => toggleRead(rid, isRead(row))),
  hide: (world, rid) => press(world, rid, ({ t }) => hideChannel(rid, t as never)),
  quit: (world, rid) =>
    press(world, rid, async (row) => {
      world.device.drafts.delete(rid);
      // Its screen goes with it.
      if (world.device.openRoom === rid) world.device.leave();
      store.dispatch(leaveRoom(row.teamMain ? 'team' : 'channel', row as never));
    }),
  thread({ server, device }, rid) {
    const [tmid] = server.members.get(rid)?.tunread ?? [];
    if (tmid) go(device.context.client.readThreads(tmid));
  },
};

const ALONE: Record<string, (world: World) => unknown> = {
  begin: ({ server }) => server.begin(),
  leave: ({ device }) => device.leave(),
  async unread(world) {
    const { device } = world;
    const rid = device.openRoom ?? '';
    const message = await getMessageById(device.context, findHead(world, rid)?._id);
    if (!message) return;
    device.seen.delete(rid);
    const marked = markUnread(device.context, { message, room: { rid } } as never, {} as never);
    go(Promise.resolve(marked).then(() => device.leave()));
  },
  send({ device }) {
    if (device.openRoom) go(sendMessage(device.context, { rid: device.openRoom, msg: 'mine' }));
  },
  async draft({ device, server }) {
    const rid = device.openRoom;
    // Without room for it, it is kept elsewhere.
    if (!rid || mockDisk.failures || !server.members.has(rid)) return;
    const text = `draft${++server.count}`;
    const keeper = keepDraft(device.context, { rid });
    keeper.note(text);
    keeper.flush();
    device.drafts.set(rid, text);
    await pass(LATENCY);
  },
  pull: () => refreshRooms(),
  away: () => moveApp(APP_STATE.BACKGROUND),
  here: () => moveApp(APP_STATE.FOREGROUND),
  cut: ({ server }) => server.cut(),
  back({ server, device }) {
    if (server.isUp) return;
    server.restore();
    device.connect();
  },
  backup: ({ server }) => server.backUp(),
  async restored({ server, device }) {
    server.cut();
    await pass(2 * MINUTE);
    server.goBack();
    device.seen.clear();
    server.restore();
    device.connect();
  },
  async restart({ device }) {
    await device.end();
    device.start();
  },
  /** The device has no room for what is written next. */
  full: () => void (mockDisk.failures = 1),
};

/** What happens, or what the user does. */
export function take(world: World, [name, ...values]: Step) {
  const { server, device } = world;
  return live(device.life, () => {
    if (name === 'wait') return pass(Number(values[0]));
    if (name === 'rule') return server.rules.push({ call: values[0]!, mode: values[1] as Mode });
    const rids = [...server.rooms.keys()];
    const inRoom = ELSEWHERE[name] ?? HERE[name];
    return inRoom ? inRoom(world, rids[Number(values[0]) % rids.length] ?? '') : ALONE[name]!(world);
  });
}

const CALLS = [
  ...['subscriptions.get', 'subscriptions.get', 'rooms.get', 'rooms.get', 'subscriptions.read', 'rooms.info'],
  ...[
    'subscriptions.unread',
    'rooms.favorite',
    'close',
    'leave',
    'notifications',
    'chat.syncMessages',
    'channels.history',
  ],
];
/** The answers that a press waits for. */
const ANSWERS = [
  ...[
    ['subscriptions.read', 'read'],
    ['subscriptions.unread', 'read'],
    ['rooms.favorite', 'fav'],
    ['notifications', 'switch'],
  ],
  ...[
    ['close', 'hide'],
    ['leave', 'quit'],
    ['channels.history', 'open'],
    ['chat.syncMessages', 'open'],
  ],
] as [call: string, act: string][];
/** Many fall into the moment in which the news of the last half second are stored. */
const WAITS = [50, 400, 700, 1500, 5000, 15_000, 440, 460, 470, 475, 480, 485, 490, 495];

export function generate({ below, pick }: Chance): Settings & { steps: Step[] } {
  const elsewhere = Object.keys(ELSEWHERE);
  // Few kinds of steps at a time: they meet more often than among all.
  const some = [...elsewhere, ...Object.keys(HERE), ...Object.keys(ALONE), 'rule'].filter(() => !below(4));
  const names = ['say', 'wait', 'wait', ...some];
  if (names.includes('cut')) names.push('back');
  if (names.includes('away')) names.push('here');
  // Few rooms too.
  const rooms = [below(5), below(5), below(7)].map(String);
  const step = (name: string): Step => {
    if (name === 'rule') return [name, pick(CALLS), pick(MODES)];
    if (name === 'wait') return [name, String(pick(WAITS))];
    return name in ALONE ? [name] : [name, pick(rooms)];
  };
  const steps = Array.from({ length: 3 + below(9) }, (): Step[] => {
    if (!below(12)) {
      // An answer on its way while other things happen to the room.
      const [call, act] = pick(ANSWERS);
      const room = pick(rooms);
      const meanwhile = Array.from({ length: 1 + below(2) }, (): Step => [pick(elsewhere), room]);
      return [
        ['rule', call, pick(['late', 'late', 'slow', 'lost'])],
        [act, room],
        ['wait', '700'],
        ...meanwhile,
      ];
    }
    if (!below(12)) {
      // Lost for ever: the server is restored from a backup.
      const lost = Array.from({ length: 1 + below(3) }, () =>
        step(pick(['say', 'own', 'open', 'readelse', 'favelse', 'begin'])),
      );
      return [['backup'], ...lost, ['wait', '1500'], ['restored']];
    }
    if (below(8)) return [step(pick(names))];
    // Cut off for a while, and with luck something fails on the return.
    const missed = Array.from({ length: 1 + below(3) }, () =>
      step(pick([...elsewhere, 'open', 'leave', 'wait'])),
    );
    return [['cut'], ...missed, ...(below(2) ? [step('rule')] : []), ['back']];
  }).flat();
  const isCalm = !steps.some(([name]) => ['cut', 'rule', 'full', 'away'].includes(name));
  return {
    lag: pick([5, 15, 60]),
    apart: pick([0, 0, 30]),
    skew: pick([0, 0, 0, 5 * MINUTE, -5 * MINUTE]),
    hearing: pick([0, 0, 0, 3000, 9000]),
    steps,
    moment: isCalm && below(2) ? 'none' : pick(['reconnect', 'restart', 'patience', 'patience']),
  };
}
