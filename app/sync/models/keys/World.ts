import { Device, type Written } from './Device';
import type { Mishap } from './Line';
import type { App } from './loadApp';
import { Server } from './Server';

/** "a1" and "a2" are devices of one person. */
export const NAMES = ['a1', 'a2', 'b1', 'c1'] as const;

export type Settings = {
  /** Whether the workspace has encryption from the start, and the room. */
  isOn: boolean;
  isEncrypted: boolean;
  /** Who is in the room, a letter each. */
  members: string;
  /** The devices on which somebody logs in before anything else. */
  logins: string;
  /** The time between two steps: with little of it the one meets what the other has left under way. */
  pace: number;
  /** How late the server begins to tell a device of changes. */
  hearing: number;
};

/** The server, the devices, and what their users know. */
export class World {
  readonly server = new Server();
  readonly written: Written[] = [];
  readonly mishaps: { call: string; mishap: Mishap }[] = [];
  readonly devices: Device[];
  /** The encryption passwords that each person has saved or chosen, the latest last. */
  readonly passwords: Record<string, string[]> = { a: [], b: [], c: [] };
  isOn: boolean;
  /** Nobody has the room's key any more. */
  isKeyLost = false;

  constructor(apps: Map<string, App>, { isOn, isEncrypted, members, hearing }: Settings) {
    const { server, written, mishaps } = this;
    this.isOn = isOn;
    this.devices = NAMES.map((name) => new Device(name, apps.get(name)!, server, written, mishaps));
    server.clients = this.devices;
    for (const { line } of this.devices) line.hearing = hearing;
    server.encrypt(isEncrypted);
    for (const id of members) server.join(id);
  }

  find = (name: string) => this.devices.find((device) => device.name === name)!;

  /** Whoever is shut out of the room for good can do as little there as one who doesn't belong to it. */
  isMember = ({ userId }: Device) => this.server.members.has(userId) && !this.server.isLockedOut(userId);

  /** To be called whenever somebody has given up what they had. */
  async noteLoss() {
    const { devices, server } = this;
    server.mayLackKey = false;
    if (!server.room.e2eKeyId || server.hasCopy) return;
    const holders = await Promise.all(devices.map((device) => device.holdsRoomKey()));
    this.isKeyLost ||= !holders.includes(true);
  }

  learnPassword(userId: string, password: string | undefined) {
    if (!password) return;
    this.passwords[userId] = [...this.passwords[userId]!.filter((each) => each !== password), password];
  }
}
