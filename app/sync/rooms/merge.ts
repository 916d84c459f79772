import type { RoomRecord } from '@/database';
import { isRecord } from '@/lib/shapes';

import { buildMessage } from '../messages/buildMessage';
import type { Time } from '../syncTime';
import type { RoomPayload, SubscriptionPayload } from './types';

/** Fields of a stored room, by name. One that is present without a value empties its column. */
export type RoomFields = {
  lastMessage?: RoomPayload['lastMessage'] | null;
  E2EKey?: string | null;
  formerE2EKey?: string | null;
  e2eKeyId?: string | null;
  [field: string]: unknown;
};

type Activity = Pick<SubscriptionPayload, 'ts' | '_updatedAt' | 'lr'>;

const toMilliseconds = (time: Time | undefined) => (time ? new Date(time).getTime() : 0);

/** What the list of rooms is sorted by. An old server does not note the time of the last message by itself. */
function lastActivity(room: RoomPayload, { ts, _updatedAt, lr }: Activity, isOldServer: boolean) {
  if (isOldServer) {
    const sentAt = room._updatedAt ? (room.lastMessage?.ts as Time | undefined) : undefined;
    return Math.max(toMilliseconds(room._updatedAt), toMilliseconds(sentAt));
  }
  return Math.max(toMilliseconds(room.lm ?? ts ?? _updatedAt), toMilliseconds(lr));
}

/** What the server leaves out of a member's part where it has no value. */
const OWN_FIELDS = [
  'f',
  'fname',
  'prid',
  'groupMentions',
  'tunread',
  'tunreadUser',
  'tunreadGroup',
  'autoTranslateLanguage',
  'hideUnreadStatus',
  'disableNotifications',
  'muteGroupMentions',
  'desktopNotifications',
  'mobilePushNotifications',
  'audioNotifications',
  'audioNotificationValue',
  'desktopNotificationDuration',
  'emailNotifications',
];

const NOTHING_OWN = Object.fromEntries(OWN_FIELDS.map((name) => [name, null]));

/** The server dates what it tells whole. All else is in part, and says nothing of what it lacks. */
const isWhole = ({ _updatedAt }: { _updatedAt?: Time }) => !!_updatedAt;

const OMNICHANNEL_FIELDS = ['departmentId', 'servedBy', 'livechatData', 'tags'];

/** What a stored room takes over from the record that all members share. */
export function roomFields(room: RoomPayload, activity: Activity, isOldServer: boolean): RoomFields {
  const fields: RoomFields = {
    sharedChangedAt: room._updatedAt,
    roomUpdatedAt: lastActivity(room, activity, isOldServer),
    ro: room.ro,
    broadcast: room.broadcast,
    // What is written there must not wait for anybody to say so: the server leaves it out where it isn't.
    encrypted: Boolean(room.encrypted),
    e2eKeyId: room.e2eKeyId,
    avatarETag: room.avatarETag,
    teamId: room.teamId,
    teamMain: room.teamMain,
    muted: (room.muted ?? []).filter(Boolean),
    sysMes: room.sysMes,
  };
  if (room.v || isWhole(room)) fields.visitor = room.v;
  for (const name of OMNICHANNEL_FIELDS) if (room[name] || isWhole(room)) fields[name] = room[name];
  if (!isWhole(room)) return fields;
  return Object.assign(fields, {
    lastMessage: isRecord(room.lastMessage) ? buildMessage(room.lastMessage) : null,
    description: room.description,
    topic: room.topic,
    announcement: room.announcement,
    reactWhenReadOnly: room.reactWhenReadOnly,
    archived: Boolean(room.archived),
    joinCodeRequired: room.joinCodeRequired,
    jitsiTimeout: room.jitsiTimeout,
    usernames: room.usernames,
    uids: room.uids,
  });
}

/** The same from what was kept of a room that was heard of before the user belonged to it. */
export function earlyRoomFields(room: RoomRecord): RoomFields {
  const { ro, broadcast, encrypted, e2eKeyId, avatarETag } = room;
  // Of one that the user has left only the key and the draft were kept. What has been heard of it since names that key, and
  // nobody may take a room for clear that none has spoken of.
  if (!e2eKeyId && (room.formerE2EKey || (room.draftMessage !== null && !encrypted))) return {};
  const { v: visitor, departmentId, servedBy, livechatData, tags } = room;
  return {
    ro,
    broadcast,
    encrypted,
    e2eKeyId,
    avatarETag,
    visitor,
    departmentId,
    servedBy,
    livechatData,
    tags,
  };
}

/** What is stored of a room as its member has it. Without the room's own record, what came from there stays. */
export function merge(
  subscription: SubscriptionPayload,
  room: RoomPayload | undefined,
  isOldServer: boolean,
): RoomFields {
  const { name, fname, roles = [], ignored = [], autoTranslate = false, blocker, blocked } = subscription;
  // Many at once on the first load, where this is far quicker than spreading them into each other.
  return Object.assign(
    {},
    isWhole(subscription) && NOTHING_OWN,
    subscription,
    {
      ownChangedAt: subscription._updatedAt,
      name: name || fname,
      autoTranslate,
      blocker: Boolean(blocker),
      blocked: Boolean(blocked),
      // Only here the server tells that it has no copy for the user: the room's own record never holds one.
      E2EKey: subscription.E2EKey || null,
    },
    (room || isWhole(subscription)) && { roles, ignored },
    room && roomFields(room, subscription, isOldServer),
  );
}
