/*
 * Saves any mix of a room's texts, name, rules, type, encryption, join code and picture in one
 * method call. `readTexts`, `readRules` and `readType` each check one group of settings and return
 * the changes as a partial room without writing anything. From these and the still unchanged room
 * `noticesOf` composes the messages. Only then are the join code, the picture and the changes
 * written, and the notices posted, so a refusal by one of the readers leaves the room as it was.
 */
import { isAllowed, readableRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import { withCode } from '../calls/second-factor';
import { post } from '../live/posting';
import { changeRoom } from '../live/room-changes';
import { randomId } from '../workspace/ids';
import type { NewMessage } from '../workspace/messages';
import { readRoomName } from '../workspace/room-names';
import type { Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { readPicture } from './profile-pictures';
import type { Services } from './services';

/**
 * Maps the names of settings to fields of the room. The field names also end up in the types of
 * notices, such as `room_changed_topic`.
 */
const texts = {
  roomDescription: 'description',
  roomTopic: 'topic',
  roomAnnouncement: 'announcement',
} as const;

/**
 * What the three readers share. The room is still in its old state while they run, so they can
 * compare the settings with it.
 */
interface Editing {
  workspace: Workspace;
  user: User;
  room: Room;
  settings: Record<string, unknown>;
}

export function addRoomSettings(services: Services) {
  const { calls, news } = services;

  /** Takes a record of settings, or one by its name and value. Either all of them are saved or none. */
  calls.method(
    'saveRoomSettings',
    withCode(({ workspace, user }, rid, given, value) => {
      const room = readableRoom(workspace, user, rid);
      const settings = typeof given === 'string' ? { [given]: value } : asRecord(given);
      // A direct room accepts a change of encryption and nothing else, and needs no `edit-room`
      // permission for it. With `encrypted` alone the keys join to "encrypted"; with `roomTopic`
      // added they join to "encrypted,roomTopic", and the call is refused.
      const isOwnEncryption = room.t === 'd' && Object.keys(settings).join() === 'encrypted';
      if (!isOwnEncryption && (room.t === 'd' || !isAllowed(workspace, user, room, 'edit-room'))) {
        throw refused('Editing room');
      }
      const editing = { workspace, user, room, settings };
      const changes = { ...readTexts(editing), ...readRules(editing), ...readType(editing) };
      const picture = settings.roomAvatar ? readPicture(settings.roomAvatar) : undefined;
      // Must come before `changeRoom`, since a text earns a notice only if it differs from the one
      // still in the room.
      const notices = noticesOf(room, changes);

      if (typeof settings.joinCode === 'string') workspace.rooms.protect(room, settings.joinCode);
      // Null removes the picture, provided there is one. A setting that was not sent is undefined
      // and leaves the picture alone.
      if (picture || (settings.roomAvatar === null && workspace.roomPictures.has(room._id))) {
        if (picture) workspace.roomPictures.set(room._id, picture);
        else workspace.roomPictures.delete(room._id);
        // Added to `changes`, so the new tag reaches the room together with everything else in
        // `changeRoom`.
        changes.avatarETag = randomId();
        notices.push({ t: 'room_changed_avatar', msg: '' });
        news.toEveryone('updateAvatar', { rid: room._id, etag: changes.avatarETag });
      }
      changeRoom(services, workspace, room, changes);
      for (const notice of notices) post(services, workspace, room, user, notice);
      return { result: true, rid: room._id };
    }),
  );
}

const refused = (action: string) =>
  new CallError('error-action-not-allowed', `${action} is not allowed`, { details: { action } });

function readTexts({ workspace, room, settings }: Editing): Partial<Room> {
  const changes: Partial<Room> = {};
  for (const [setting, field] of Object.entries(texts)) {
    // An empty text is accepted, which is how a topic is cleared. Values that are not texts are
    // passed over.
    if (typeof settings[setting] === 'string') changes[field] = settings[setting];
  }
  const { roomName } = settings;
  // Compared with `fname` where the room has one, so sending the present name back unchanged does
  // not run it through `readRoomName`.
  if (roomName !== undefined && roomName !== (room.fname ?? room.name)) {
    const { name, fname } = readRoomName(workspace.rooms, roomName, room._id);
    // Nobody but the members reads the random name of a discussion.
    Object.assign(changes, room.prid ? { fname } : { name, fname });
  }
  return changes;
}

function readRules({ workspace, user, room, settings }: Editing): Partial<Room> {
  const { readOnly, reactWhenReadOnly, systemMessages } = settings;
  // In a broadcast room it is enough to mention either setting to be refused, even with the value
  // it already has.
  if (room.broadcast && (readOnly !== undefined || reactWhenReadOnly !== undefined)) {
    throw refused('Editing readOnly/reactWhenReadOnly of broadcast rooms');
  }
  const changes: Partial<Room> = {};
  // The permission is asked for only when the value really changes, so sending the current one
  // along does no harm.
  if (typeof readOnly === 'boolean' && readOnly !== room.ro) {
    if (!isAllowed(workspace, user, room, 'set-readonly')) throw refused('Editing readOnly');
    changes.ro = readOnly;
  }
  // A room without this field counts as false, so sending false to it changes nothing.
  if (typeof reactWhenReadOnly === 'boolean' && reactWhenReadOnly !== Boolean(room.reactWhenReadOnly)) {
    if (!isAllowed(workspace, user, room, 'set-react-when-readonly'))
      throw refused('Editing reactWhenReadOnly');
    changes.reactWhenReadOnly = reactWhenReadOnly;
  }
  if (Array.isArray(systemMessages)) changes.sysMes = systemMessages.map(String);
  return changes;
}

function readType({ workspace, user, room, settings }: Editing): Partial<Room> {
  // Settings that were not sent take the room's present state and so lead to no change below. The
  // defaults do not apply to null: a null `roomType` is refused as invalid.
  const { roomType = room.t, encrypted = Boolean(room.encrypted) } = settings;
  const changes: Partial<Room> = {};
  if (roomType !== room.t) {
    if (roomType !== 'c' && roomType !== 'p') {
      throw new CallError('error-invalid-room-type', `${String(roomType)} is not a valid room type`);
    }
    // The right needed is the one to create rooms of the new type: `create-c` for turning a
    // private group into a public channel.
    if (!workspace.permissions.allows(`create-${roomType}`, user)) throw refused('Changing the room type');
    changes.t = roomType;
  }
  // What everybody can open holds no secrets.
  const isEncrypted = encrypted === true && roomType !== 'c';
  // Opening an encrypted group to everybody also switches its encryption off. With `roomType` "c"
  // the result is false even if `encrypted` is true, so that change needs the encryption
  // permission as well.
  if (isEncrypted !== Boolean(room.encrypted)) {
    const isPermitted = room.t === 'd' || isAllowed(workspace, user, room, 'toggle-room-e2e-encryption');
    if (!isPermitted) throw refused('Changing the encryption');
    changes.encrypted = isEncrypted;
  }
  return changes;
}

/** What the room is told of a change. */
function noticesOf(room: Room, changes: Partial<Room>): NewMessage[] {
  const notices: NewMessage[] = [];
  if (changes.fname) notices.push({ t: 'r', msg: changes.fname });
  for (const field of Object.values(texts)) {
    const text = changes[field];
    // A field that is not set counts as empty, so saving an empty topic where there was none gives
    // no notice.
    if (text !== undefined && text !== (room[field] ?? ''))
      notices.push({ t: `room_changed_${field}`, msg: text });
  }
  if (changes.t) notices.push({ t: 'room_changed_privacy', msg: changes.t === 'c' ? '公开' : '私有' });
  // False means switched off and undefined means untouched, so a plain truth test would lose the
  // notice for switching off.
  if (changes.encrypted !== undefined) {
    notices.push({ t: changes.encrypted ? 'room_e2e_enabled' : 'room_e2e_disabled', msg: '' });
  }
  return notices;
}
