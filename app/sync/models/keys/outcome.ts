import type { Failure } from '../chance';
import { pass, passUntil } from '../clock';
import type { Device, Written } from './Device';
import type { Message } from './Server';
import { take } from './steps';
import type { World } from './World';

type Found = Failure | undefined;

/** Whoever is asked for the encryption password tries those that they have saved, chosen or can read on another device. */
async function enterPasswords({ devices, passwords, server }: World): Promise<Found> {
  for (const device of devices) {
    const { app, name, userId } = device;
    const isAsked = () => device.encryption.banner === 'REQUEST_PASSWORD';
    if (!isAsked()) continue;
    if (device.publicKey && device.publicKey === server.keys.get(userId)?.public_key)
      return { kind: 'asked for a password though it has the keys', detail: name };
    const shown = devices.filter(
      (each) => each.userId === userId && each.encryption.banner === 'SAVE_PASSWORD',
    );
    const known = [...passwords[userId]!, ...shown.map(({ shownPassword }) => shownPassword!)];
    for (const password of known.toReversed()) {
      if (!isAsked()) break;
      device.run(() => app.store.dispatch(app.encryptionDecodeKey(password)));
      await pass(300);
    }
    if (isAsked()) return { kind: 'no password that the user knows opens the keys', detail: name };
  }
  return undefined;
}

async function sendAgain(world: World) {
  for (const device of world.devices.filter(world.isMember)) {
    const { app, context } = device;
    for (const row of await device.findMessages()) {
      if (row.status) device.start(() => app.resendMessage(context, row));
    }
  }
}

/** Everybody comes back to a server that answers, opens the room, and sends again what has failed. */
export async function calmDown(world: World): Promise<Found> {
  const { devices } = world;
  await take(world, world.isOn ? ['wait', '0'] : ['enable']);
  world.mishaps.length = 0;
  for (const device of devices) await device.reconnect();
  await pass(8000);
  for (const device of devices.filter(({ isIn }) => !isIn)) {
    await device.enter(true, true);
    await pass(3000);
  }
  await pass(20_000);
  for (const device of devices) device.openRoom();
  let refused = await enterPasswords(world);
  if (refused) return refused;
  await pass(40_000);
  await sendAgain(world);
  await pass(10_000);
  if (world.server.mayLackKey) await world.noteLoss();
  for (const device of devices) {
    const offered = await checkOffered(world, device);
    if (offered) return offered;
  }
  // What only a running app knew is no help to anybody later.
  for (const device of devices) {
    await take(world, ['restart', device.name]);
    await pass(1000);
    device.openRoom();
  }
  refused = await enterPasswords(world);
  await pass(20_000);
  await sendAgain(world);
  await pass(15_000);
  return refused;
}

/** Whoever is to save a password is shown the right one. */
async function checkOffered({ server }: World, device: Device): Promise<Found> {
  const { app, context, name, userId } = device;
  const password = await passUntil(device.run(() => app.confirmPassword(context)));
  if (!password) return undefined;
  const encoded = server.keys.get(userId)?.private_key ?? '';
  const opened = device.run(() => app.decodePrivateKey(encoded, password, userId));
  return opened.then(JSON.parse).then(
    () => undefined,
    () => ({ kind: 'told to save a password that opens nothing', detail: name }),
  );
}

/** All devices of a person hold the keys that the server has. */
async function checkOwnKeys({ server }: World, device: Device): Promise<Found> {
  const { encryption, name, publicKey, userId } = device;
  const published = server.keys.get(userId);
  if (!encryption.enabled || !published || !publicKey)
    return { kind: 'encryption is not in place', detail: name };
  if (JSON.parse(publicKey).n !== JSON.parse(published.public_key).n)
    return { kind: 'other keys than the published ones', detail: name };
  return undefined;
}

/** The key that the server has for a device's user, as the device opens it. */
async function openRoomKey({ server }: World, { app, privateKey, run, userId }: Device) {
  const copy = server.members.get(userId)?.E2EKey;
  if (!copy) return undefined;
  const opener = await run(() => app.importPrivateKey(JSON.parse(privateKey!)));
  return run(() => app.decryptRSA(copy.slice(12), opener)).catch(() => undefined);
}

/** Those who have it were all removed from the room. */
async function isKeyOutside({ devices, server }: World) {
  const isHeld = await Promise.all(devices.map((device) => device.holdsRoomKey()));
  const holders = devices.filter((_, index) => isHeld[index]);
  return holders.length > 0 && !holders.some(({ userId }) => server.members.has(userId));
}

async function checkRoomKey(world: World, inside: Device[]): Promise<Found | 'lost'> {
  const { messages, room } = world.server;
  if (!room.e2eKeyId || !inside.length) return undefined;
  const keys = await Promise.all(inside.map((device) => openRoomKey(world, device)));
  const different = new Set(keys.filter(Boolean));
  if (different.size > 1)
    return { kind: 'two keys for one room', detail: keys.map((key) => key?.slice(28, 36)).join() };
  if (!different.size && (world.isKeyLost || (await isKeyOutside(world)))) return 'lost';
  if (!different.size) return { kind: 'the room’s key is lost', detail: '' };
  // Whoever has nothing to read asks for it with the first thing that they write.
  if (!messages.length) return undefined;
  const without = inside.find((_, index) => !keys[index]);
  return without && { kind: 'a member gets no key', detail: without.name };
}

/** Whoever is in the room reads what was written there. */
async function checkShown({ server, written }: World, device: Device): Promise<Found> {
  const rows = new Map((await device.findMessages()).map((row) => [row.id, row]));
  const find = ({ _id }: Message) => written.find(({ id }) => id === _id);
  for (const message of server.messages) {
    const row = rows.get(message._id);
    const entry = find(message);
    if (!row || !entry) continue;
    const detail = `${entry.mark} on ${device.name}`;
    if (row.t === 'e2e' && row.e2e !== 'done') return { kind: 'unreadable', detail };
    if (!entry.texts.includes(row.msg!)) return { kind: 'another text', detail: `${detail}: ${row.msg}` };
    if (row.status) return { kind: 'not marked as sent', detail };
    const quoted = row.t === 'e2e' && written.find(({ id }) => id && id === entry.quotes);
    if (quoted && !row.attachments?.[0]?.text?.includes(quoted.mark))
      return { kind: 'a quote without its text', detail };
  }
  return undefined;
}

/** Nothing that was typed is lost, and all of it has arrived. */
async function checkSent(world: World, { device, id, isGivenUp, mark }: Written): Promise<Found> {
  if (isGivenUp || !world.isMember(device) || world.server.find(id)) return undefined;
  const row = (await device.findMessages()).find(({ msg }) => msg?.includes(mark));
  return { kind: row ? 'can’t be sent' : 'typed and lost', detail: `${mark} on ${device.name}` };
}

/** Answers the first thing that is not as it should be. */
export async function check(world: World): Promise<Found> {
  const inside = world.devices.filter(world.isMember);
  for (const device of world.devices) {
    const found = (await checkOwnKeys(world, device)) ?? (await checkOffered(world, device));
    if (found) return found;
  }
  const found = await checkRoomKey(world, inside);
  if (found === 'lost') return undefined;
  if (found) return found;
  for (const device of inside) {
    const unread = await checkShown(world, device);
    if (unread) return unread;
  }
  for (const entry of world.written) {
    const unsent = await checkSent(world, entry);
    if (unsent) return unsent;
  }
  return undefined;
}
