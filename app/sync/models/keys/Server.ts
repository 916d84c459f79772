import { START } from '../clock';

export const URL = 'http://model';
export const RID = 'room';

type Keys = { public_key: string; private_key: string };
/** Somebody's present membership: whoever is let in again has another. */
type Member = { _id: string; subscriptionId: string; E2EKey?: string; _updatedAt: Date };
export type Message = {
  _id: string;
  rid: string;
  ts: Date;
  _updatedAt: Date;
  msg: string;
  t?: string;
  e2e?: string;
  u: ReturnType<typeof person>;
  editedAt?: Date;
};
type Params = Record<string, string> & { message: Message };
/** A device, as far as the server knows it. */
type Client = {
  name: string;
  userId: string;
  hear(stream: string, eventName: string, args: unknown[]): void;
  endSession(): void;
};

/** The server says no. */
export class Refused extends Error {
  constructor(
    readonly error: string,
    readonly status = 400,
  ) {
    super(error);
  }
}

const refuse = (error: string): never => {
  throw new Refused(error);
};

/** What a member who means harm puts in the place of another's copy of the room's key. */
const NONSENSE = 'eyJrdHkiOiJvbm90aGluZw==';

export const person = (id: string) => ({ _id: id, username: id, name: id });

const since = (time: string | undefined, at: Date) => !time || +at > Date.parse(time);

/** A server with one room, which does with keys what `server/domains/encryption-keys.ts` does. */
export class Server {
  readonly keys = new Map<string, Keys>();
  readonly resetKeys = new Set<string>();
  readonly members = new Map<string, Member>();
  readonly messages: Message[] = [];
  readonly room = { encrypted: true, e2eKeyId: undefined as string | undefined, _updatedAt: new Date(START) };
  /** The room is encrypted since then. */
  encryptedAt = Infinity;
  clients: Client[] = [];
  private readonly removed: { _id: string; userId: string; _deletedAt: Date }[] = [];
  private memberships = 0;
  /** Somebody has given up their keys, and with them maybe the only copy of the room's. */
  mayLackKey = false;
  /** Those who left their devices while the server's copy was nonsense: nobody has another. */
  private readonly lockedOut = new Set<string>();
  /** Whose key somebody has last been told, to encrypt the room's with it. */
  private readonly told = new Map<string, string | undefined>();
  /** What must never happen, as soon as it has. */
  fault?: { kind: string; detail: string };

  find = (id: string | undefined) => this.messages.find(({ _id }) => _id === id);

  private subscription({ _id, subscriptionId, E2EKey, _updatedAt }: Member) {
    const fields = {
      t: 'p',
      name: RID,
      fname: RID,
      open: true,
      ts: new Date(START),
      unread: 0,
      alert: false,
    };
    return { _id: subscriptionId, rid: RID, u: person(_id), ...fields, E2EKey, _updatedAt };
  }

  private describeRoom() {
    const lastMessage = this.messages.at(-1);
    return { _id: RID, t: 'p', name: RID, fname: RID, ...this.room, lastMessage, lm: lastMessage?.ts };
  }

  private toUser(id: string, event: string, ...args: unknown[]) {
    for (const client of this.clients) {
      if (client.userId === id) client.hear('stream-notify-user', `${id}/${event}`, args);
    }
  }

  tellMember(member: Member) {
    member._updatedAt = new Date();
    this.toUser(member._id, 'subscriptions-changed', 'updated', this.subscription(member));
  }

  tellRoom() {
    this.room._updatedAt = new Date();
    for (const id of this.members.keys()) this.toUser(id, 'rooms-changed', 'updated', this.describeRoom());
  }

  encrypt(isEncrypted: boolean) {
    this.encryptedAt = isEncrypted ? Math.min(this.encryptedAt, Date.now()) : Infinity;
    this.room.encrypted = isEncrypted;
  }

  private tellMessage(message: Message) {
    message._updatedAt = new Date();
    for (const client of this.clients) {
      if (this.members.has(client.userId)) client.hear('stream-room-messages', RID, [message]);
    }
    this.tellRoom();
  }

  join(id: string): Member {
    const member = { _id: id, subscriptionId: `${RID}-${id}-${++this.memberships}`, _updatedAt: new Date() };
    this.members.set(id, member);
    return member;
  }

  add(id: string) {
    if (this.members.has(id)) return;
    this.tellMember(this.join(id));
    this.tellRoom();
  }

  remove(id: string) {
    const member = this.members.get(id);
    if (!member) return;
    this.members.delete(id);
    this.removed.push({ _id: member.subscriptionId, userId: id, _deletedAt: new Date() });
    this.toUser(id, 'subscriptions-changed', 'removed', { _id: member.subscriptionId, rid: RID });
  }

  /** Somebody, or a device of theirs, could still get the room's key from the server. */
  get hasCopy() {
    return [...this.members.values()].some(({ _id, E2EKey }) => E2EKey && !this.isSpoilt(_id));
  }

  spoilCopy(id: string) {
    const member = this.members.get(id)!;
    member.E2EKey = NONSENSE;
    this.tellMember(member);
  }

  private isSpoilt = (id: string) => this.members.get(id)?.E2EKey === NONSENSE;

  noteLoss(id: string) {
    if (this.isSpoilt(id)) this.lockedOut.add(id);
  }

  isLockedOut = (id: string) => this.isSpoilt(id) && this.lockedOut.has(id);

  private tellKey(to: string, of: string) {
    this.told.set(`${to} ${of}`, this.keys.get(of)?.public_key);
  }

  private forgetRoomKey(id: string) {
    this.mayLackKey = true;
    const member = this.members.get(id);
    if (!member?.E2EKey) return;
    delete member.E2EKey;
    this.tellMember(member);
  }

  private askForKey(asking: string) {
    for (const id of this.members.keys()) {
      if (id !== asking) this.toUser(id, 'e2ekeyRequest', RID, this.room.e2eKeyId);
    }
  }

  answer(client: Client, call: string, params: Params, args: unknown[]): object | boolean {
    const { userId } = client;
    const { keys, members, room } = this;
    const member = members.get(userId);
    switch (call) {
      case 'e2e.fetchMyKeys':
        this.tellKey(userId, userId);
        return { ...keys.get(userId) };

      case 'e2e.setUserPublicAndPrivateKeys': {
        const { public_key, private_key } = params as never as Keys;
        if (this.resetKeys.has(public_key)) {
          this.fault ??= { kind: 'a key that was reset is valid again', detail: `by ${client.name}` };
        }
        const former = keys.get(userId);
        keys.set(userId, { public_key, private_key });
        if (former && former.public_key !== public_key) this.forgetRoomKey(userId);
        return {};
      }

      case 'e2e.resetOwnE2EKey': {
        const former = keys.get(userId);
        if (former) this.resetKeys.add(former.public_key);
        keys.delete(userId);
        this.forgetRoomKey(userId);
        for (const each of this.clients) if (each.userId === userId) each.endSession();
        return true;
      }

      case 'e2e.requestSubscriptionKeys':
        if (member && !member.E2EKey && room.e2eKeyId) this.askForKey(userId);
        return true;

      case 'subscriptions.get':
        return {
          update: member && since(params?.updatedSince, member._updatedAt) ? [this.subscription(member)] : [],
          remove: this.removed.filter(
            (each) =>
              each.userId === userId && params?.updatedSince && since(params.updatedSince, each._deletedAt),
          ),
        };

      case 'rooms.get':
        return {
          update: member && since(params?.updatedSince, room._updatedAt) ? [this.describeRoom()] : [],
          remove: [],
        };
    }
    if (!/^(e2e|chat|groups|rooms|stream)/.test(call)) return {};
    return member ? this.answerMember(member, call, params, args) : refuse('error-not-allowed');
  }

  /** What concerns the room. */
  private answerMember(member: Member, call: string, params: Params, args: unknown[]): object | boolean {
    const { keys, members, messages, room } = this;
    switch (call) {
      case 'stream-notify-room-users':
        if (args[2] !== room.e2eKeyId) refuse('error-not-allowed');
        this.askForKey(member._id);
        return true;

      case 'e2e.setRoomKeyID':
        if (room.e2eKeyId) refuse('error-room-e2e-key-already-exists');
        room.e2eKeyId = params.keyID;
        this.tellRoom();
        return {};

      case 'e2e.getUsersOfRoomWithoutKey': {
        const users = [...members.values()].flatMap(({ _id, E2EKey }) => {
          const public_key = keys.get(_id)?.public_key;
          if (!public_key || E2EKey) return [];
          this.tellKey(member._id, _id);
          return [{ _id, e2e: { public_key } }];
        });
        return { users };
      }

      case 'e2e.updateGroupKey': {
        const other = members.get(params.uid!) ?? refuse('error-invalid-user');
        other.E2EKey = params.key;
        // On its way while its owner made other keys. Nobody can tell, and no member is asked for another one.
        if (this.told.get(`${member._id} ${other._id}`) !== keys.get(other._id)?.public_key) {
          other.E2EKey = NONSENSE;
          this.noteLoss(other._id);
        }
        this.tellMember(other);
        return {};
      }

      case 'chat.sendMessage': {
        const { _id, msg, t, e2e } = params.message;
        if (room.encrypted && t !== 'e2e') refuse('error-not-allowed');
        const present = this.find(_id);
        if (present) return { message: present };
        const ts = new Date(Math.max(Date.now(), +(messages.at(-1)?.ts ?? 0) + 1));
        const message = { _id, rid: RID, ts, _updatedAt: ts, msg, t, e2e, u: person(member._id) };
        messages.push(message);
        this.tellMessage(message);
        return { message };
      }

      case 'chat.update': {
        const message = this.find(params.msgId) ?? refuse('error-message-not-found');
        Object.assign(message, { msg: params.text, editedAt: new Date() });
        this.tellMessage(message);
        return { message };
      }

      case 'chat.getMessage':
        return { message: this.find(params.msgId) ?? refuse('error-message-not-found') };

      case 'rooms.info':
        return { room: this.describeRoom() };

      case 'groups.history':
        return { messages: messages.toReversed() };

      case 'chat.syncMessages': {
        const updated = messages.filter(({ _updatedAt }) => since(params.lastUpdate, _updatedAt));
        return { result: { updated, deleted: [] } };
      }
    }
    return {};
  }
}
