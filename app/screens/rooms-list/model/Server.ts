/*
 * Plays an in-memory chat server for one user, holding rooms, that user's membership in each,
 * messages and records of what was removed. Methods that post, edit, mark or remove change these
 * maps and lists, then pass through the private tell methods, which stamp `_updatedAt` and emit a
 * live event. The same stamps and the removal records let the calls from `connect` answer what has
 * changed since a given time, so a device that missed the events can catch up. `backUp` and
 * `goBack` copy and replace that state as a whole.
 */
import { Refusal } from '@/platform/refusal';
import { START } from '@/sync/models/clock';
import { BaseServer, isAfter, LI, ME, MINUTE } from '@/sync/models/oneDevice/BaseServer';

/**
 * `tmid` names the head of the thread a reply belongs to. `tlm` and `tcount` stand on the head,
 * where `post` sets them with each reply.
 */
export type Message = {
  _id: string;
  rid: string;
  ts: Date;
  _updatedAt: Date;
  msg: string;
  u: typeof ME;
  tmid?: string;
  tlm?: Date;
  tcount?: number;
};

export type Room = {
  _id: string;
  t: string;
  name?: string;
  fname?: string;
  ts: Date;
  _updatedAt: Date;
  lm?: Date;
  lastMessage?: Message;
  archived?: boolean;
  topic?: string;
  ro?: boolean;
  prid?: string;
  teamId?: string;
  teamMain?: boolean;
  uids?: string[];
  usernames?: string[];
};

const UNREAD_NOTHING = { unread: 0, userMentions: 0, groupMentions: 0 };

/**
 * The index signature admits fields that are not declared here, such as `muteGroupMentions`,
 * `prid` and `roles`.
 */
type Membership = typeof UNREAD_NOTHING & {
  _id: string;
  rid: string;
  name: string;
  fname: string;
  t: string;
  open: boolean;
  f: boolean;
  alert: boolean;
  tunread: string[];
  ls: Date;
  lr?: Date;
  ts: Date;
  _updatedAt: Date;
  [field: string]: unknown;
};

/**
 * Kept after the thing itself is gone, so that a device which asks later can still learn of it.
 */
type Removal = { _id: string; _deletedAt: Date };

/** What there is from the start, the oldest first. */
const ROOMS: (Partial<Room> & { _id: string; t: string })[] = [
  { _id: 'chan', t: 'c', name: 'chan' },
  { _id: 'priv', t: 'p', name: 'priv', ro: true, topic: 'topic' },
  { _id: 'dm', t: 'd', uids: ['me', 'li'], usernames: ['me', 'li'] },
  { _id: 'team', t: 'p', name: 'team', teamId: 'T', teamMain: true },
  { _id: 'disc', t: 'p', name: 'disc', prid: 'chan' },
];

/** As servers tell a member's part: without what has no value. */
const tell = ({ f, tunread, muteGroupMentions, ...member }: Membership) => ({
  ...member,
  ...(f && { f }),
  ...(tunread.length && { tunread }),
  ...(!!muteGroupMentions && { muteGroupMentions }),
});

/**
 * Without `since` the caller has nothing stored to remove, so `remove` stays empty and past
 * removals are not listed.
 */
const changesSince = <T extends { _updatedAt: Date }>(present: T[], removed: Removal[], since?: string) => ({
  update: present.filter(({ _updatedAt }) => isAfter(since)(_updatedAt)),
  remove: since ? removed.filter(({ _deletedAt }) => isAfter(since)(_deletedAt)) : [],
});

/** A server with several rooms and their one user who has the app. */
export class Server extends BaseServer {
  rooms = new Map<string, Room>();
  /**
   * Keyed by the room's id, not by the member's own `sub…` id. A room without an entry here is one
   * the user is not in.
   */
  members = new Map<string, Membership>();
  /**
   * In the order of writing, which need not be the order of `ts`; `in` sorts by time.
   */
  private all: Message[] = [];
  private deletions: (Removal & { rid: string })[] = [];
  private removedRooms: Removal[] = [];
  private removedMembers: Removal[] = [];
  /**
   * One counter for ids of members, messages and rooms, also used for names and texts by the
   * steps. It is no part of `state`, so ids given after `goBack` do not repeat those of the lost
   * time.
   */
  count = 0;
  /** Rooms that are new to the user come first, by the device's clock, until the next message. */
  readonly fresh = new Set<string>();

  constructor(
    /** How much later than the user's own records those of rooms are told. */
    private apart: number,
    ...line: ConstructorParameters<typeof BaseServer>
  ) {
    super(...line);
    for (const [index, given] of ROOMS.entries()) {
      // A minute apart and in the past: the first room dates from 60 minutes before START, the
      // fifth from 56 minutes before.
      const ts = new Date(START - 60 * MINUTE + index * MINUTE);
      const room: Room = { ts, _updatedAt: ts, ...given };
      this.rooms.set(room._id, room);
      // `enter` and `write` only store. With `post` the first messages would count as unread and
      // be emitted during construction.
      this.enter(room, ts);
      Object.assign(room, { lm: ts, lastMessage: this.write(room, LI, { ts }) });
    }
  }

  /**
   * Hands out the live collections, not copies. Whoever keeps the result has to clone it.
   */
  private get state() {
    const { rooms, members, all, deletions, removedRooms, removedMembers } = this;
    return { rooms, members, all, deletions, removedRooms, removedMembers };
  }

  private backup?: Server['state'];
  /**
   * All collections are cloned in one go, which keeps shared references: a room's `lastMessage` is
   * still the same object as the one in `all`, and `edit` and `remove` compare by identity.
   * `goBack` clones again, so one backup can be restored more than once.
   */
  backUp = () => void (this.backup = structuredClone(this.state));

  /** All that has happened since the backup is lost. */
  goBack = () => void Object.assign(this, structuredClone(this.backup));

  /**
   * Makes the user a member without telling anyone; callers do that. A direct conversation has no
   * name of its own and takes the other person's, so `dm` becomes `li`.
   */
  private enter(room: Room, ts: Date) {
    const { _id, t, prid, teamId, teamMain } = room;
    const name = room.name ?? 'li';
    this.members.set(_id, {
      ...UNREAD_NOTHING,
      ...{ _id: `sub${++this.count}`, rid: _id, t, name, fname: name, u: ME, roles: [], tunread: [] },
      ...{ open: true, f: false, alert: false, ls: ts, ts, _updatedAt: ts },
      ...(prid && { prid }),
      ...(teamId && { teamId, teamMain }),
    });
  }

  private write(room: Room, u: typeof ME, given: Partial<Message>) {
    const ts = given.ts ?? this.now();
    const id = `m${++this.count}`;
    // `given` comes last, so an id or text from the caller wins over the generated one. Without
    // them, the count 12 gives a message whose id and text are both `m12`.
    const message: Message = { _id: id, rid: room._id, ts, _updatedAt: ts, msg: id, u, ...given };
    this.all.push(message);
    return message;
  }

  /**
   * `filter` makes a new array, so neither the sort here nor a caller's `reverse` disturbs `all`.
   * Messages of the same time stay in the order of writing.
   */
  in = (rid: string) => this.all.filter((each) => each.rid === rid).sort((a, b) => +a.ts - +b.ts);
  find = (id: string) => this.all.find(({ _id }) => _id === id);

  /** Counts as the local server does: `workspace/messages.ts`, `live/posting.ts`. */
  post(rid: string, u: typeof ME, given: Partial<Message> = {}, mention?: 'user' | 'all') {
    const room = this.rooms.get(rid);
    // Nothing is written or told for an unknown or archived room. A room the user is not in still
    // takes the message, only without counting.
    if (!room || room.archived) return undefined;
    const message = this.write(room, u, given);
    const member = this.members.get(rid);
    const head = this.find(message.tmid ?? '');
    // A reply touches its head and the member's unread threads, but neither the room's last
    // message nor the number of unread. Several replies to one head leave its id in `tunread`
    // once.
    if (head) {
      Object.assign(head, { tlm: message.ts, tcount: (head.tcount ?? 0) + 1 });
      if (member && u !== ME) {
        member.alert = true;
        member.tunread = [...new Set([...member.tunread, head._id])];
      }
    } else {
      Object.assign(room, { lm: message.ts, lastMessage: message });
      if (member && u === ME) member.lr = message.ts;
      else if (member) {
        // `open: true` brings a hidden room back into the list. With unread at 2, a mention of the
        // user gives unread 3 and one more in `userMentions`.
        Object.assign(member, { alert: true, open: true, unread: member.unread + 1 });
        if (mention === 'user') member.userMentions++;
        if (mention === 'all') member.groupMentions++;
      }
    }
    this.tellMessage(message);
    if (head) this.tellMessage(head);
    this.tellRoom(room);
    this.tellMember(rid);
    return message;
  }

  /**
   * The shift lasts for just this synchronous `post`. A message posted at 10:00 with 90 minutes is
   * dated 11:30, so `in` puts it after one posted normally at 10:05.
   */
  postAhead(rid: string, time: number) {
    this.skew += time;
    this.post(rid, LI);
    this.skew -= time;
  }

  edit(message: Message) {
    // Changes the stored object itself, so a room whose `lastMessage` it is shows the new text
    // too. The argument must therefore come from `in` or `find`, not be a copy.
    message.msg += '+';
    this.tellMessage(message);
    const room = this.rooms.get(message.rid)!;
    if (room.lastMessage === message) this.tellRoom(room);
  }

  remove(message: Message) {
    const { _id, rid } = message;
    this.all = this.all.filter((each) => each !== message);
    this.deletions.push({ _id, rid, _deletedAt: this.now() });
    this.emit('stream-notify-room', `${rid}/deleteMessage`, [{ _id }]);
    const room = this.rooms.get(rid)!;
    if (room.lastMessage !== message) return;
    // Replies are passed over, as they do not become a last message in `post` either. The message
    // must already be out of `all`, or it would be found again; with none left the field becomes
    // undefined.
    room.lastMessage = this.in(rid).findLast(({ tmid }) => !tmid);
    this.tellRoom(room);
  }

  /**
   * `own` is for what the membership repeats from the room, such as name and kind. Both records
   * have to change together.
   */
  change(rid: string, changes: Partial<Room>, own?: Partial<Membership>) {
    const room = this.rooms.get(rid);
    if (!room) return;
    Object.assign(room, changes);
    if (own) this.mark(rid, own);
    this.tellRoom(room);
  }

  mark(rid: string, changes: Partial<Membership>) {
    const member = this.members.get(rid);
    if (!member) return;
    Object.assign(member, changes);
    this.tellMember(rid);
  }

  read(rid: string) {
    // Reading the room does not read its threads: with one thread left in `tunread`, unread drops
    // to 0 but the name stays bold.
    const alert = !!this.members.get(rid)?.tunread.length;
    this.mark(rid, { ...UNREAD_NOTHING, alert, open: true, ls: this.now() });
  }

  /**
   * Moves `ls` back to the message and makes the name bold, but leaves the number of unread as it
   * is. A room without a message that could be marked is refused before anything changes.
   */
  unread(rid: string, first = this.in(rid).findLast(({ tmid }) => !tmid)) {
    if (!first) throw new Refusal({ status: 400, data: { error: 'error-no-message-for-unread' } });
    this.mark(rid, { ls: first.ts, alert: true, open: true });
  }

  readThread(tmid: string) {
    const member = this.members.get(this.find(tmid)?.rid ?? '');
    if (!member?.tunread.includes(tmid)) return;
    const tunread = member.tunread.filter((id) => id !== tmid);
    // With `tunread` of m12 and m15 and no unread messages, reading m12 keeps the name bold and
    // reading m15 then ends it.
    this.mark(member.rid, { tunread, alert: member.alert && (member.unread > 0 || tunread.length > 0) });
  }

  join(rid: string) {
    const room = this.rooms.get(rid);
    if (!room || room.archived || this.members.has(rid)) return;
    this.enter(room, this.now());
    // The membership is told as inserted before the message, whose `post` tells it again as
    // updated and makes the first unread.
    this.fresh.add(rid);
    this.tellMember(rid, 'inserted');
    this.post(rid, LI, { msg: 'joined' });
  }

  leave(rid: string) {
    const member = this.members.get(rid);
    if (!member) return;
    // Deleted before the event, so `tellRoom` is silent for this room from now on. The removal
    // record holds the member's own id, not the room's; the room remains and can be joined again.
    this.members.delete(rid);
    this.removedMembers.push({ _id: member._id, _deletedAt: this.now() });
    this.emit('stream-notify-user', 'me/subscriptions-changed', ['removed', member]);
  }

  erase(rid: string) {
    if (!this.rooms.delete(rid)) return;
    // Has to come before `leave`, which deletes the membership asked for here. A user who was not
    // in the room is told nothing of its end.
    if (this.members.has(rid)) this.removedRooms.push({ _id: rid, _deletedAt: this.now() });
    this.all = this.all.filter((each) => each.rid !== rid);
    this.leave(rid);
  }

  /** Somebody makes a room with the user in it. */
  begin() {
    const _id = `new${++this.count}`;
    const ts = this.now();
    const room: Room = { _id, t: 'c', name: _id, ts, _updatedAt: ts };
    this.rooms.set(_id, room);
    // The member must exist first, as `tellRoom` emits nothing for rooms without one. The room
    // starts without a message, so it has no `lm`.
    this.enter(room, ts);
    this.fresh.add(_id);
    this.tellMember(_id, 'inserted');
    this.tellRoom(room, 'inserted');
  }

  private tellMessage(message: Message) {
    message._updatedAt = this.now();
    this.emit('stream-room-messages', message.rid, [message]);
  }

  private tellMember(rid: string, change = 'updated') {
    const member = this.members.get(rid);
    if (!member) return;
    member._updatedAt = this.now();
    this.emit('stream-notify-user', 'me/subscriptions-changed', [change, tell(member)]);
  }

  private tellRoom(room: Room, change = 'updated') {
    // The stamp is set even when no event goes out.
    room._updatedAt = this.now();
    if (!this.members.has(room._id)) return;
    this.emit('stream-notify-user', 'me/rooms-changed', [change, room], this.apart);
  }

  /** What the app uses of its client. */
  connect() {
    const { rest } = this;
    // Newest first, and at most 50. Of 60 messages the first call gives the newest 50; with
    // `latest` at the oldest of those, the next gives the 10 before it, as `latest` itself is
    // excluded.
    const history = ({ roomId, latest }: Record<string, string>) => ({
      messages: this.in(roomId!)
        .filter(({ ts }) => !latest || +ts < Date.parse(latest))
        .reverse()
        .slice(0, 50),
    });
    const gets: Record<string, (params: Record<string, string>) => unknown> = {
      'channels.history': history,
      'groups.history': history,
      'im.history': history,
      'chat.syncMessages': ({ roomId, lastUpdate }) => ({
        result: {
          updated: this.in(roomId!).filter(({ _updatedAt }) => isAfter(lastUpdate)(_updatedAt)),
          deleted: this.deletions.filter(
            ({ rid, _deletedAt }) => rid === roomId && isAfter(lastUpdate)(_deletedAt),
          ),
        },
      }),
      'subscriptions.get': ({ updatedSince } = {}) =>
        changesSince([...this.members.values()].map(tell), this.removedMembers, updatedSince),
      'rooms.get': ({ updatedSince } = {}) =>
        changesSince(
          [...this.members.keys()].map((rid) => this.rooms.get(rid)!),
          this.removedRooms,
          updatedSince,
        ),
    };
    // The membership is checked inside the job, directly before `work`, so what counts is whether
    // the user is a member at that moment. `work` may rely on the member being there.
    const onOwn = (name: string, rid: string, work: () => void) =>
      rest(name, () => {
        if (!this.members.has(rid)) throw new Refusal({ status: 400, data: { error: 'error-invalid-room' } });
        work();
        return { success: true };
      });
    return {
      ...this.connectLine(),
      get: (name: string, params: Record<string, string>) => rest(name, () => gets[name]!(params)),
      // Marks the room as read whatever the name is.
      post: (name: string, { rid }: { rid: string }) => onOwn(name, rid, () => this.read(rid)),
      methodCallWrapper: (name: string, { tmid }: { tmid: string }) =>
        this.method(name, () => this.all.filter((each) => each.tmid === tmid)),
      readThreads: (tmid: string) => this.method('readThreads', () => this.readThread(tmid)),
      toggleFavorite: (rid: string, f: boolean) => onOwn('rooms.favorite', rid, () => this.mark(rid, { f })),
      saveNotificationSettings: (rid: string, { muteGroupMentions }: Record<string, string>) =>
        onOwn('notifications', rid, () => this.mark(rid, { muteGroupMentions: muteGroupMentions === '1' })),
      toggleRead: (isUnread: boolean, rid: string) =>
        onOwn(isUnread ? 'subscriptions.unread' : 'subscriptions.read', rid, () =>
          isUnread ? this.unread(rid) : this.read(rid),
        ),
      hideRoom: (rid: string) =>
        onOwn('close', rid, () => {
          // Hiding a room that is already hidden is refused, not quietly accepted.
          if (!this.members.get(rid)!.open) throw new Refusal({ status: 400, data: { error: 'closed' } });
          this.mark(rid, { open: false, alert: false });
        }),
      leaveRoom: (rid: string) => onOwn('leave', rid, () => this.leave(rid)),
      leaveTeam: () => onOwn('leave', 'team', () => this.leave('team')),
      markAsUnread: ({ messageId }: { messageId: string }) =>
        rest('subscriptions.unread', () => {
          // For an unknown id `first` is undefined, and so is the room; the default in `unread`
          // then finds no message and the call is refused.
          const first = this.find(messageId);
          this.unread(first?.rid ?? '', first);
          return {};
        }),
      sendMessage: ({ _id, rid, msg, tmid }: Message) =>
        rest('chat.sendMessage', () => ({
          message: this.find(_id) ?? this.post(rid, ME, { _id, msg, ...(tmid && { tmid }) }),
        })),
      getRoomInfo: (rid: string) => rest('rooms.info', () => ({ room: this.rooms.get(rid) })),
      getSingleMessage: (id: string) =>
        rest('chat.getMessage', () => {
          const message = this.find(id);
          if (!message) throw new Refusal({ status: 400, data: { error: 'error-message-not-found' } });
          return { message };
        }),
    };
  }
}
