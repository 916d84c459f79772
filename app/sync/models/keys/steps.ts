import type { Chance, Step } from '../chance';
import { pass, passUntil } from '../clock';
import type { Device } from './Device';
import { type Mishap, MISHAPS } from './Line';
import { type Message, RID, URL } from './Server';
import { NAMES, type Settings, type World } from './World';

let marks = 0;

async function write({ written }: World, device: Device, quoted?: Message) {
  const room = await device.findRoom();
  if (!room) return;
  const { app, context } = device;
  const mark = `§${++marks}§`;
  const msg = quoted ? `[ ](${URL}/group/${RID}?msg=${quoted._id})  ${mark}` : mark;
  const entry: World['written'][number] = {
    mark,
    device,
    texts: [msg],
    quotes: quoted?._id,
    isSecret: !!room.encrypted,
  };
  written.push(entry);
  device.start(() => app.sendMessage(context, { rid: RID, msg }, ([row]) => void (entry.id = row!.id)));
}

const giveUp = ({ written }: World, device: Device) =>
  written.forEach((entry) => (entry.isGivenUp ||= entry.device === device));

/** Whoever was removed from the room, or hasn't heard yet of being let in again, has nobody to give its key to. */
async function endOutside(world: World, device: Device, end: () => Promise<unknown>) {
  const isOutside = !world.server.members.has(device.userId) || !(await device.findRoom());
  const isLoss = isOutside && (await device.holdsRoomKey());
  await end();
  if (isLoss) await world.noteLoss();
}

async function edit({ written }: World, device: Device) {
  if (!device.isIn) return;
  const { app, context, userId } = device;
  const row = (await device.findMessages()).findLast(
    ({ u, status, e2e }) => u?._id === userId && !status && e2e === 'done',
  );
  const entry = written.find(({ id }) => id === row?.id);
  if (!row || !entry) return;
  const msg = `${row.msg}+`;
  entry.texts.push(msg);
  device.start(async () => {
    await app.editMessage(context, { id: row.id, rid: RID, msg });
    entry.texts = entry.texts.slice(entry.texts.indexOf(msg));
  });
}

/** What the user of a device does. */
const DEEDS: Record<string, (world: World, device: Device, value?: string) => unknown> = {
  say: (world, device) => write(world, device),
  quote: (world, device) => write(world, device, world.server.messages.at(-1)),
  edit,
  open: (_, device) => device.openRoom(),
  leave: (_, device) => device.leaveRoom(),
  cut: (_, device) => device.line.cut(),
  back: (_, device) => device.reconnect(),
  slow: (_, device) => device.line.slowDown(),

  restart: (world, device) => endOutside(world, device, () => device.restart(world.isOn)),

  login: ({ isOn }, device) => device.canLogIn && device.enter(true, isOn),

  /** The app warns of a password that isn't saved, and the user saves it. What wasn't sent is given up. */
  async logout(world, device) {
    if (!device.isIn) return;
    world.learnPassword(device.userId, device.shownPassword);
    giveUp(world, device);
    world.server.noteLoss(device.userId);
    await endOutside(world, device, () => passUntil(device.logOut(false)));
  },

  /** Takes the room off the list. Found again, the user's own record of it comes back, and not the room's. */
  async hide(world, device) {
    const { server } = world;
    const member = server.members.get(device.userId);
    if (!member || !device.isIn) return;
    giveUp(world, device);
    server.noteLoss(device.userId);
    await passUntil(device.run(() => device.app.removeRoom(device.context, RID)));
    server.tellMember(member);
  },

  /** The user writes down the password that `E2ESaveYourPasswordView` shows. */
  saved(world, device) {
    const { app, context, encryption, isIn, userId } = device;
    if (!isIn || encryption.banner !== 'SAVE_PASSWORD') return;
    device.start(async () => {
      const password = await app.confirmPassword(context);
      if (!password) return;
      world.learnPassword(userId, password);
      await app.forgetGeneratedPassword(URL);
    });
  },

  enter({ passwords }, { app, encryption, isIn, run, userId }, password = passwords[userId]!.at(-1)) {
    if (!isIn || !password || encryption.banner !== 'REQUEST_PASSWORD') return;
    run(() => app.store.dispatch(app.encryptionDecodeKey(password)));
  },

  change(world, device) {
    const { app, context, encryption, isIn, userId } = device;
    if (!isIn || !encryption.enabled) return;
    const password = `chosen ${++marks}`;
    // Until it is confirmed, either may be the right one.
    world.passwords[userId]!.unshift(password);
    device.start(async () => {
      await app.changePassword(context, userId, password);
      world.learnPassword(userId, password);
    });
  },

  /** As `E2EEncryptionSecurityView` has it. */
  reset(_, device) {
    if (!device.isIn || !device.line.isUp) return;
    device.start(async () => {
      if (await device.context.client.e2eResetOwnKey()) await device.logOut(true);
    });
  },
};

/** What happens to the room, the workspace or the line. */
const EVENTS: Record<string, (world: World, ...values: string[]) => unknown> = {
  encrypt({ server }) {
    server.encrypt(true);
    server.tellRoom();
  },
  /** Switched off again, by whoever may. */
  clear({ server }) {
    server.encrypt(false);
    server.tellRoom();
  },
  /** All devices that are open hear it at once. */
  enable(world) {
    world.isOn = true;
    for (const { app, isIn, line, run } of world.devices) {
      if (isIn && line.isUp) run(() => app.store.dispatch(app.addSettings({ E2E_Enable: true })));
    }
  },
  add: ({ server }, id) => server.add(id!),
  /** With the room go the texts that wait there. */
  async kick(world, id) {
    world.devices.filter(({ userId }) => userId === id).forEach((device) => giveUp(world, device));
    const hadCopy = world.server.hasCopy;
    world.server.remove(id!);
    if (hadCopy) await world.noteLoss();
  },
  /** Another member replaces somebody's copy of the room's key, which a device has by then. */
  async spoil({ devices, server }, id) {
    const copy = server.members.get(id!)?.E2EKey;
    const own = devices.filter(({ userId, isIn }) => userId === id && isIn);
    const copies = await Promise.all(own.map((device) => device.findRoomKey()));
    if (copy && copies.includes(copy)) server.spoilCopy(id!);
  },
  /** The next call of that name goes wrong. */
  fail: ({ mishaps }, call, mishap) => void mishaps.push({ call: call!, mishap: mishap as Mishap }),
  wait: (_, time) => pass(Number(time)),
};

export async function take(world: World, [name, ...values]: Step) {
  if (world.server.mayLackKey) await world.noteLoss();
  const event = EVENTS[name];
  if (event) return event(world, ...values);
  return DEEDS[name]!(world, world.find(values[0]!), values[1]);
}

const CALLS = [
  'chat.sendMessage',
  'chat.update',
  'e2e.fetchMyKeys',
  'e2e.getUsersOfRoomWithoutKey',
  'e2e.requestSubscriptionKeys',
  'e2e.resetOwnE2EKey',
  'e2e.setRoomKeyID',
  'e2e.setUserPublicAndPrivateKeys',
  'e2e.updateGroupKey',
  'rooms.info',
  'stream-notify-room-users',
  'subscriptions.get',
];

/** Each sequence has a few of all that can happen, and those often: what is rare alone is then met together. */
export function generate({ below, pick }: Chance): Settings & { steps: Step[] } {
  const rare = [...Object.keys(DEEDS), ...Object.keys(EVENTS)].filter(() => below(3) === 0);
  const names = ['say', 'say', 'wait', 'login', ...rare];
  if (rare.includes('cut')) names.push('back', 'back');
  if (rare.includes('kick')) names.push('kick', 'add', 'add');
  if (rare.includes('clear')) names.push('clear', 'encrypt', 'slow');
  if (rare.includes('fail')) names.push('fail', 'fail', 'fail');

  const makeStep = (): Step => {
    const name = pick(names);
    if (name === 'fail') return [name, pick(CALLS), pick(MISHAPS)];
    if (name === 'wait') return [name, pick(['50', '400', '1500', '6000', '20000'])];
    if (name === 'add' || name === 'kick') return [name, pick(['a', 'b', 'b', 'c'])];
    if (name === 'spoil') return [name, pick(['a', 'b'])];
    if (name in EVENTS) return [name];
    const device = pick([...NAMES, 'a1', 'b1']);
    return name === 'enter' && !below(4) ? [name, device, 'wrong'] : [name, device];
  };
  /** Encrypted while a device that has just started may not be told of it yet. */
  const makeGap = (): Step[] => {
    const device = pick(['a1', 'b1']);
    const wait = () => ['wait', pick(['50', '400', '1500', '2500'])] as Step;
    return [['clear'], wait(), ['restart', device], wait(), wait(), ['encrypt'], wait(), ['say', device]];
  };
  return {
    isOn: !names.includes('enable'),
    isEncrypted: !names.includes('encrypt') || below(2) > 0,
    members: pick(['ab', 'ab', 'abc', 'a']),
    logins: pick(['a1 b1', 'a1 b1 c1', 'a1 a2 b1', 'a1', 'a1 a2 b1 c1']),
    pace: pick([300, 300, 25]),
    hearing: pick([0, 0, 12_000]),
    steps: Array.from({ length: 4 + below(12) }, () => (below(40) ? [makeStep()] : makeGap())).flat(),
  };
}
