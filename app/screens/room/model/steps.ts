import { MessageStatus } from '@/lib/messageStatus';
import { markUnread } from '@/screens/room/messageActions/acts';
import {
  editMessage,
  listThreads,
  loadThreadMessages,
  refreshMessages,
  resendMessage,
} from '@/sync/messages';
import { deleteLocalMessage } from '@/sync/messages/deleteLocalMessage';

import type { Chance, Step } from '@/sync/models/chance';
import { live, pass, sleep } from '@/sync/models/clock';
import { mockDisk } from '@/sync/models/oneDevice/around';
import { LATENCY, ME, MINUTE, type Mode, MODES } from '@/sync/models/oneDevice/BaseServer';

import { type Device, isMarker } from './Device';
import { RID, type Server } from './Server';

/** Goes on without waiting, as the user does. */
const go = (job: Promise<unknown>) => void job.catch(() => {});

export type Settings = {
  /** Messages that were there before, a minute apart. */
  past: number;
  isMember: boolean;
  /** How long a live event takes. */
  lag: number;
  /** How far the server's clock is ahead of the device's. */
  skew: number;
  /**
   * The ordinary moment after which all must be right. "patience" is two minutes with the room open and the connection up;
   * "none" is for sequences in which no call failed.
   */
  moment: 'reconnect' | 'reopen' | 'restart' | 'patience' | 'none';
};

export type World = { server: Server; device: Device };

/** What members of a foreign server may choose for an id, beside the one of an earlier message. */
const ODD_IDS: Record<string, (known: string, count: number) => string> = {
  nul: (known, count) => `${known}\0${count}`,
  half: (known, count) => `${known}\ud800${count}`,
  long: (known, count) => known + count + 'x'.repeat(1000),
  marker: (known) => `load-more-${known}`,
  newer: (known) => `${known}-newer`,
  chinese: (_, count) => `中文${count}`,
  quotes: (_, count) => `'"); --${count}`,
  capital: (known) => known.toUpperCase(),
  proto: () => '__proto__',
};

const STEPS: Record<string, (world: World, ...values: never[]) => unknown> = {
  async say({ server }, count: number) {
    for (let index = 0; index < count; index++) {
      server.post({});
      await pass(LATENCY);
    }
  },
  /** Two in one moment. */
  twins({ server }) {
    server.post({});
    server.post({});
  },
  /** Its time is that of its sending, and it shows a moment later, as on a server of several machines. */
  tardy({ server }) {
    const ts = server.now();
    void sleep(300).then(() => server.post({ ts }));
  },
  odd({ server }, kind: string) {
    const _id = ODD_IDS[kind]!(server.messages.at(-1)?._id ?? 'm', server.count);
    if (!server.find(_id)) server.post({ _id });
  },
  /** The server's clock is ahead for a moment. */
  ahead: ({ server }) => server.postAhead(90 * MINUTE),
  /** The device has no room for what is written next. */
  full: () => void (mockDisk.failures = 1),
  /** It stores something long, and all else has to wait. */
  busy: ({ device }, ms: number) => go(device.context.database.write(() => sleep(ms))),
  edit({ server }, age: number) {
    const message = server.messages.at(-1 - age);
    if (message) server.edit(message);
  },
  del({ server }, age: number) {
    const message = server.messages.at(-1 - age);
    if (message) server.remove(message);
  },
  reply({ server }, age: number) {
    const head = server.messages.filter(({ tmid }) => !tmid).at(-1 - age);
    if (head) server.post({ tmid: head._id });
  },
  cut: ({ server }) => server.cut(),
  back({ server, device }) {
    if (server.isUp) return;
    server.restore();
    return device.connect();
  },
  rule({ server }, call: string, mode: Mode) {
    server.rules.push({ call, mode });
  },
  open: ({ device }) => device.open(),
  leave: ({ device }) => device.leave(),
  async more({ device }, which: number) {
    const markers = await device.markers();
    if (device.isOpen && markers.length) go(device.loadMore(markers[which % markers.length]!));
  },
  jump({ server, device }, age: number) {
    const message = server.messages.at(-1 - age);
    if (device.isOpen && message) go(device.jump(message._id));
  },
  refresh({ device }) {
    if (device.isOpen) go(refreshMessages(device.context, { rid: RID }));
  },
  async unread({ device }, age: number) {
    const message = (await device.rows()).filter((row) => !isMarker(row) && !row.status).at(-1 - age);
    if (!device.isOpen || !message) return;
    go(
      (async () => {
        await markUnread(device.context, { message, room: { rid: RID } } as never, {} as never);
        device.leave();
      })(),
    );
  },
  send({ device }) {
    if (device.isOpen) go(device.send());
  },
  async answer({ device }, age: number) {
    const head = (await device.rows())
      .filter((row) => !isMarker(row) && !row.status && !row.tmid)
      .at(-1 - age);
    if (device.isOpen && head) go(device.send({ tmid: head.id }));
  },
  async rewrite({ device }) {
    const row = (await device.rows()).findLast(({ u, status }) => u?._id === ME._id && !status);
    if (device.isOpen && row) go(editMessage(device.context, { id: row.id, rid: RID, msg: `${row.msg}+` }));
  },
  async resend({ device }) {
    const row = (await device.rows()).find(({ status }) => status === MessageStatus.ERROR);
    if (device.isOpen && row) go(resendMessage(device.context, row));
  },
  async drop({ device }) {
    const row = (await device.rows()).find(({ status }) => status === MessageStatus.ERROR);
    if (device.isOpen && row) go(deleteLocalMessage(device.context, row));
  },
  /** The user's latest message, on another device. */
  delown({ server }) {
    const message = server.messages.findLast(({ u }) => u._id === ME._id);
    if (message) server.remove(message);
  },
  thread({ server, device }, age: number) {
    const head = server.messages.filter(({ tcount }) => tcount).at(-1 - age);
    if (head) go(loadThreadMessages(device.context, { rid: RID, tmid: head._id }));
  },
  threads: ({ device }) => go(listThreads(device.context, RID)(0, 50)),
  async restart({ device }) {
    await device.end();
    await device.start();
  },
  quit({ server, device }) {
    server.setMember(false);
    device.leave();
  },
  join: ({ server }) => server.setMember(true),
  wait: (_, ms: number) => pass(ms),
};

const CALLS = [
  'channels.history',
  'channels.history',
  'chat.syncMessages',
  'chat.syncMessages',
  'chat.syncMessages',
  'loadNextMessages',
  'loadSurroundingMessages',
  'chat.sendMessage',
  'subscriptions.read',
  'subscriptions.get',
] as const;
const ALWAYS = ['say', 'open', 'wait', 'wait'];
const SOMETIMES = [
  ...[
    'twins',
    'edit',
    'del',
    'reply',
    'cut',
    'back',
    'rule',
    'leave',
    'more',
    'jump',
    'refresh',
    'unread',
    'send',
  ],
  ...[
    'answer',
    'resend',
    'drop',
    'delown',
    'thread',
    'threads',
    'restart',
    'rewrite',
    'tardy',
    'full',
    'busy',
    'odd',
  ],
];
const CHANGING = ['edit', 'reply', 'answer', 'rewrite'];
const MEANWHILE = ['say', 'say', 'edit', 'del', 'reply', 'delown', 'wait', 'send', 'leave', 'open'];

/** What happens, or what the user does. */
export const take = ({ server, device }: World, [name, ...values]: Step) =>
  live(device.life, () =>
    STEPS[name]!({ server, device }, ...(values.map((value) => (isNaN(+value) ? value : +value)) as never[])),
  );

export function generate({ below, pick }: Chance): Settings & { steps: Step[] } {
  const isMember = below(8) > 0;
  // Few kinds of steps at a time: they meet more often than among all.
  const isAhead = !below(8);
  // A message from ahead that is changed again, by the true time, would pass for older than it was.
  const fits = (name: string) => !isAhead || !CHANGING.includes(name);
  const names = [
    ...ALWAYS,
    ...SOMETIMES.filter((name) => below(3) === 0 && fits(name)),
    ...(isAhead ? ['ahead'] : []),
    ...(below(12) ? [] : ['quit', 'join']),
  ];
  if (names.includes('cut')) names.push('back');
  if (names.includes('rule')) names.push('rule');
  const step = (name: string): Step => [name, ...valuesOf(name).map(String)];
  const valuesOf = (name: string): (string | number)[] => {
    if (name === 'rule') return [pick(CALLS), pick(MODES)];
    if (name === 'wait') return [pick([50, 400, 700, 1500, 5000, 70_000])];
    if (name === 'busy') return [pick([60, 300, 1200])];
    if (name === 'say') return [pick([1, 1, 2, 7])];
    if (name === 'odd') return [pick(Object.keys(ODD_IDS))];
    if (name === 'jump') return [below(25)];
    return ['edit', 'del', 'reply', 'more', 'unread', 'answer', 'thread'].includes(name) ? [below(10)] : [];
  };
  const steps = Array.from({ length: 3 + below(10) }, (): Step[] => {
    if (below(12)) return [step(pick(names))];
    // Cut off for a while, and with luck something fails on the return.
    const missed = Array.from({ length: 1 + below(3) }, () => step(pick(MEANWHILE.filter(fits))));
    return [['cut'], ...missed, ...(below(2) ? [step('rule')] : []), ['back']];
  }).flat();
  if (below(3)) steps.unshift(['open'], ['wait', '700']);
  const isCalm = !steps.some(([name]) => name === 'cut' || name === 'rule');
  return {
    past: pick([0, 3, 8, 20]),
    isMember,
    lag: pick([5, 15, 60]),
    skew: pick([0, 0, 0, 5 * MINUTE, -5 * MINUTE]),
    steps,
    moment: isCalm && below(2) ? 'none' : pick(['reconnect', 'reopen', 'restart', 'patience']),
  };
}
