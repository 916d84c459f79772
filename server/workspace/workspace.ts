import { Desk } from './desk';
import { Messages } from './messages';
import { Permissions } from './permissions';
import { PhoneCodes } from './phone-codes';
import { Readings } from './readings';
import { Rooms } from './rooms';
import { Settings, type SettingValue } from './settings';
import { SignIns } from './sign-ins';
import { Tokens } from './tokens';
import { Uploads } from './uploads';
import { Users } from './users';

interface Device {
  _id: string;
  token: Record<string, unknown>;
  appName: unknown;
  userId: string;
}

interface Report {
  messageId: string;
  userId: string;
  description: string;
  ts: Date;
}

export interface Invite {
  _id: string;
  rid: string;
  userId: string;
  days: number;
  /** 0 is no limit, in days too. */
  maxUses: number;
  uses: number;
  createdAt: Date;
  expires: Date | null;
}

/** All that one chat server knows, in memory. */
export class Workspace {
  /** Nothing from before is remembered: a client that was here earlier has to load everything again. */
  readonly loadedAt = new Date();
  readonly users = new Users();
  readonly rooms = new Rooms();
  /** What web pages say about themselves, by their address; this server looks nothing up on the network. */
  readonly webPages = new Map<string, Record<string, string>>();
  readonly messages = new Messages(this.users, this.rooms, this.webPages);
  /** Put in place of the drawn ones, by room id. */
  readonly roomPictures = new Map<string, { type: string; content: Buffer }>();
  /** Links that let people into a room, by their token. */
  readonly invites = new Map<string, Invite>();
  /** Conversations with visitors of the company's web site. */
  readonly desk = new Desk();
  readonly readings = new Readings();
  readonly uploads = new Uploads();
  readonly tokens = new Tokens();
  readonly signIns = new SignIns();
  readonly phoneCodes = new PhoneCodes();
  /** Messages that people have complained about. */
  readonly reports: Report[] = [];
  /** That take push notifications, by their token. */
  readonly devices = new Map<string, Device>();
  readonly permissions: Permissions;
  readonly settings: Settings;

  constructor(
    settings: Record<string, SettingValue>,
    readonly startedAt = new Date(),
  ) {
    this.settings = new Settings(settings, startedAt);
    this.permissions = new Permissions(startedAt);
  }
}
