/*
 * Turns what the server sends into values that the rest of the client can rely on. A reader takes
 * an unknown value and gives it back typed, or undefined where it doesn't fit. The readers here
 * are put together from the small ones in the library, and larger ones reuse smaller ones.
 * `checked` applies them to the named fields of a reply and throws when one fails, which makes it
 * fit for a `then` after a request.
 */
import { id, list, name, number, type Read, record, text, time } from '@/lib/shapes';
import type { Inquiry, User } from '@/store/types';
import type {
  Account,
  CustomField,
  Department,
  RoomType,
  ServerFile,
  ServerRoom,
  ServerUser,
  Tag,
  Visitor,
} from './types';

/**
 * Ties each field to a reader of that field's own type, so a reader for the wrong type doesn't
 * compile.
 */
type Readers<Fields> = { [Name in keyof Fields]: Read<Fields[Name]> };

/**
 * Checks what a reply holds in these fields: the odd entries of a list are left out, and no other. A reply that lacks one
 * of the fields is none.
 */
export const checked =
  <Fields extends object>(readers: Readers<Fields>) =>
  <Reply extends Fields>(reply: Reply): Reply => {
    // The copy is shallow and leaves the reply itself as it was. Fields without a reader, such as
    // the `total` of a page, pass through unchecked.
    const result = { ...reply };
    for (const name of Object.keys(readers) as (keyof Fields)[]) {
      const found = readers[name](reply?.[name]);
      // Only undefined counts as a failure; an empty list that a reader gives back is a valid
      // find.
      if (found === undefined) throw new Error(`The reply holds no ${String(name)}`);
      result[name] = found as Reply[keyof Fields];
    }
    return result;
  };

const texts = list(text);
/**
 * Accepts a record whatever its fields are. `textFields` goes through the entries of the result,
 * so it depends on fields without a reader being kept.
 */
const anyRecord = record<Record<string, unknown>>({});

/**
 * Drops the entries whose value isn't a text. A value that is no record at all gives an empty
 * object, never undefined.
 */
const textFields: Read<Record<string, string>> = (value) => {
  const entries = Object.entries(anyRecord(value) ?? {}).map(([name, field]) => [name, text(field)]);
  return Object.fromEntries(entries.filter(([, field]) => field !== undefined));
};

/**
 * Shared by the three readers of people below, which add `_id` themselves where they need it.
 * `status` is checked to be a text, but not to be one of the known states.
 */
const personFields = {
  username: text,
  name,
  status: text as Read<User['status']>,
  statusText: name,
  avatarETag: text,
  roles: texts,
  customFields: anyRecord,
};

/** The user's own record, or any part of it. */
export const readOwnRecord = record<Partial<User>>({
  ...personFields,
  language: text,
  statusLivechat: text,
  emails: list(record<{ address: string }>({ address: text }, ['address'])),
});

/**
 * The names listed last are those a record can't do without. Here that is `_id` alone: a person
 * without a username passes, but is left out by `readUsers`.
 */
export const readAccount = record<Account>({ ...personFields, _id: id, statusLivechat: text }, ['_id']);
/** People to talk to, whom the server knows by their usernames. */
export const readUsers = list(record<ServerUser>({ ...personFields, _id: id }, ['_id', 'username']));

/**
 * Typed as unknown so that `includes` takes a value of any type.
 */
const ROOM_TYPES: unknown[] = ['c', 'p', 'd', 'l'] satisfies RoomType[];

export const readRoom = record<ServerRoom>(
  {
    _id: id,
    // An unknown kind loses only `t`; the room stays, since `_id` is all it must have.
    t: (value) => (ROOM_TYPES.includes(value) ? (value as RoomType) : undefined),
    name,
    fname: name,
    prid: text,
    topic: text,
    description: text,
    announcement: text,
    usersCount: number,
    uids: texts,
    usernames: texts,
    muted: texts,
    lm: time as Read<string>,
    jitsiTimeout: time as Read<string>,
    teamId: text,
    servedBy: record<{ _id: string; username: string }>({ _id: id, username: text }, ['_id']),
    departmentId: id,
    v: record<{ _id: string; status?: string }>({ _id: id, status: text }, ['_id']),
    tags: texts,
    livechatData: textFields,
    facebook: record<{ page?: { name: string } }>({ page: record<{ name: string }>({ name: text }) }),
  },
  ['_id'],
);
export const readRooms = list(readRoom);

export const readFiles = list(
  record<ServerFile>(
    {
      _id: id,
      name,
      description: text,
      size: number,
      type: text,
      uploadedAt: time as Read<string>,
      url: text,
      user: readAccount,
    },
    ['_id'],
  ),
);

export const readVisitor = record<Visitor>(
  {
    _id: id,
    username: text,
    name,
    utc: number,
    visitorEmails: list(record<{ address: string }>({ address: text }, ['address'])),
    phone: list(record<{ phoneNumber: string }>({ phoneNumber: text }, ['phoneNumber'])),
    ip: text,
    userAgent: text,
    livechatData: textFields,
  },
  ['_id'],
);

/**
 * Needs its room as well as its own id. The visitor in `v` is only known to be a record.
 */
export const readInquiry = record<Inquiry>(
  { _id: id, rid: id, t: text, name, fname: name, status: text, v: anyRecord },
  ['_id', 'rid'],
);
export const readInquiries = list(readInquiry);

export const readDepartment = record<Department>({ _id: id, name: text }, ['_id', 'name']);
export const readDepartments = list(readDepartment);
export const readTags = list(record<Tag>({ name: text, departments: texts }, ['name']));
export const readCustomFields = list(record<CustomField>({ _id: id }, ['_id']));
