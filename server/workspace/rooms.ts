import { randomId } from './ids';
import type { Author, Room, Subscription, User } from './types';
import { author } from './users';

type NewRoom = Pick<Room, 't'> & Partial<Omit<Room, 'u'>>;

/** What clients are told about a record they may still hold. */
interface Removal {
  _id: string;
  _deletedAt: Date;
}

/** Rooms and who belongs to them. */
export class Rooms {
  /** By the user who saw the room or subscription go. */
  private removedRooms = new Map<string, Removal[]>();
  private removedSubscriptions = new Map<string, Removal[]>();
  private byId = new Map<string, Room>();
  private members = new Map<string, Map<string, Subscription>>();
  private joined = new Map<string, Subscription[]>();
  private joinCodes = new Map<string, string>();

  create(creator: Author, given: NewRoom): Room {
    const ts = given.ts ?? new Date();
    const room: Room = {
      _id: randomId(),
      ts,
      _updatedAt: ts,
      msgs: 0,
      usersCount: 0,
      ro: false,
      u: author(creator),
      ...given,
    };
    this.byId.set(room._id, room);
    this.members.set(room._id, new Map());
    return room;
  }

  /** Direct messages between these people; a pair shares one room, whose id is made of theirs. */
  createDirect(people: User[], given: Partial<Omit<Room, 'u'>> = {}): Room {
    const [creator] = people;
    if (!creator) throw new Error('Direct messages need somebody');
    const uids = people.map((user) => user._id);
    const pairId = people.length <= 2 ? [uids[0], uids.at(-1)].sort().join('') : randomId();
    const room = this.create(creator, {
      _id: pairId,
      ...given,
      t: 'd',
      uids,
      usernames: people.map((user) => user.username),
    });
    for (const user of people) this.join(room, user, directNames(people, user));
    return room;
  }

  /** The direct messages that exactly these people share. */
  findDirect(people: User[]): Room | undefined {
    const ids = new Set(people.map(({ _id }) => _id));
    const [first] = ids;
    return this.subscriptionsOf(first ?? '')
      .filter(({ t }) => t === 'd')
      .map(({ rid }) => this.byId.get(rid))
      .find((room) => room?.uids?.length === ids.size && room.uids.every((id) => ids.has(id)));
  }

  /** Brings the names in direct messages up to date with those of their members. */
  nameDirect(room: Room, people: User[]) {
    room.uids = people.map(({ _id }) => _id);
    room.usernames = people.map(({ username }) => username);
    for (const user of people) {
      const subscription = this.membership(room._id, user._id);
      if (subscription) Object.assign(subscription, directNames(people, user));
    }
  }

  join(room: Room, user: User, given: Partial<Omit<Subscription, 'rid' | 'u'>> = {}): Subscription {
    const present = this.membership(room._id, user._id);
    if (present) return present;
    const ts = given.ts ?? room.ts;
    const subscription: Subscription = {
      _id: randomId(),
      rid: room._id,
      u: author(user),
      t: room.t,
      name: room.name ?? '',
      fname: room.fname ?? room.name ?? '',
      ts,
      ls: ts,
      _updatedAt: ts,
      open: true,
      f: false,
      alert: false,
      unread: 0,
      userMentions: 0,
      groupMentions: 0,
      tunread: [],
      tunreadUser: [],
      roles: room.u._id === user._id && room.t !== 'd' ? ['owner'] : [],
      ...(room.prid && { prid: room.prid }),
      ...(room.teamId && { teamId: room.teamId }),
      ...(room.teamMain && { teamMain: true }),
      ...given,
    };
    this.members.get(room._id)?.set(user._id, subscription);
    const joined = this.joined.get(user._id);
    if (joined) joined.push(subscription);
    else this.joined.set(user._id, [subscription]);
    room.usersCount += 1;
    return subscription;
  }

  leave({ _id, rid, u }: Subscription) {
    if (!this.members.get(rid)?.delete(u._id)) return;
    this.joined.set(
      u._id,
      this.subscriptionsOf(u._id).filter((subscription) => subscription._id !== _id),
    );
    const room = this.byId.get(rid);
    if (room) room.usersCount -= 1;
    remember(this.removedSubscriptions, u._id, _id);
  }

  remove(room: Room) {
    for (const subscription of this.subscriptionsIn(room._id)) {
      this.leave(subscription);
      remember(this.removedRooms, subscription.u._id, room._id);
    }
    this.members.delete(room._id);
    this.joinCodes.delete(room._id);
    this.byId.delete(room._id);
  }

  /** Whoever wants to join has to know this code from now on; an empty one lets everybody in. */
  protect(room: Room, joinCode: string) {
    room.joinCodeRequired = joinCode !== '';
    this.joinCodes.set(room._id, joinCode);
  }

  isJoinCode({ _id }: Room, code: unknown): boolean {
    return this.joinCodes.get(_id) === code;
  }

  removedFor(userId: string): { rooms: Removal[]; subscriptions: Removal[] } {
    return {
      rooms: this.removedRooms.get(userId) ?? [],
      subscriptions: this.removedSubscriptions.get(userId) ?? [],
    };
  }

  get(id: string): Room | undefined {
    return this.byId.get(id);
  }

  named(name: string): Room | undefined {
    return this.all().find((room) => room.name === name || room.fname === name);
  }

  /** Those that belong to a team, without its own. */
  inTeam(teamId: string | undefined): Room[] {
    return this.all().filter((room) => room.teamId === teamId && !room.teamMain);
  }

  all(): Room[] {
    return [...this.byId.values()];
  }

  membership(rid: string, userId: string): Subscription | undefined {
    return this.members.get(rid)?.get(userId);
  }

  subscriptionsIn(rid: string): Subscription[] {
    return [...(this.members.get(rid)?.values() ?? [])];
  }

  subscriptionsOf(userId: string): Subscription[] {
    return this.joined.get(userId) ?? [];
  }

  /**
   * Public rooms are open to everyone who is signed in, discussions to those who may read the room they belong
   * to, conversations that wait for an agent to all agents, all others to their members only.
   */
  mayRead(rid: string, user: (Author & { roles?: string[] }) | undefined): boolean {
    const room = this.byId.get(rid);
    if (!room || !user) return false;
    if (room.t === 'c' || this.membership(rid, user._id)) return true;
    const isWaiting = room.t === 'l' && room.open && !room.servedBy;
    if (isWaiting && user.roles?.includes('livechat-agent')) return true;
    return room.prid !== undefined && this.mayRead(room.prid, user);
  }
}

/** Everybody sees direct messages under the names of the others. */
function directNames(people: User[], user: User): Pick<Subscription, 'name' | 'fname'> {
  const others = people.length === 1 ? people : people.filter((other) => other !== user);
  return {
    name: others.map((other) => other.username).join(', '),
    fname: others.map((other) => other.name).join(', '),
  };
}

function remember(removals: Map<string, Removal[]>, userId: string, _id: string) {
  removals.set(userId, [...(removals.get(userId) ?? []), { _id, _deletedAt: new Date() }]);
}
