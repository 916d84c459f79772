import type { RoomType } from '@/lib/rooms';

export type { RoomType };

export type Success = { success: boolean };

/** A page of a longer list. */
export type Page = Success & { count?: number; offset?: number; total: number };

/** How a user is named inside messages, rooms and lists. */
export type Author = { _id: string; username: string; name?: string };

export type ServerUser = Author & {
  status?: string;
  statusText?: string;
  avatarETag?: string;
  roles?: string[];
  customFields?: Record<string, unknown>;
};

/** Somebody whose account is half made, or gone, may be without a username. */
export type Account = Omit<ServerUser, 'username'> & {
  username?: string;
  /** Told of oneself only. */
  statusLivechat?: string;
};

/** A message as REST replies carry it, its dates as ISO 8601 texts. Not yet in the shape that is stored. */
export type ServerMessage = {
  _id: string;
  rid: string;
  msg: string;
  ts: string;
  u: Author;
  /** Absent on what people write. */
  t?: string;
  tmid?: string;
  [field: string]: unknown;
};

/** A room as REST replies carry it. */
export type ServerRoom = {
  _id: string;
  rid?: string;
  /** Absent where it is of a kind that this app doesn't know. */
  t?: RoomType;
  name?: string;
  fname?: string;
  prid?: string;
  topic?: string;
  description?: string;
  announcement?: string;
  usersCount?: number;
  uids?: string[];
  usernames?: string[];
  ro?: boolean;
  archived?: boolean;
  encrypted?: boolean;
  e2eKeyId?: string;
  muted?: string[];
  joinCodeRequired?: boolean;
  lastMessage?: ServerMessage;
  /** When it was sent. */
  lm?: string;
  /** When the room's call ends, unless it is kept alive. */
  jitsiTimeout?: string;
  teamId?: string;
  teamMain?: boolean;
  /** Every member of the team joins it. */
  teamDefault?: boolean;
  /** Of an omnichannel conversation. */
  servedBy?: { _id: string; username: string };
  departmentId?: string;
  v?: { _id: string; status?: string };
  tags?: string[];
  livechatData?: Record<string, string>;
  sms?: unknown;
  facebook?: { page?: { name: string } };
};

/** What is asked of a channel or team when it is created. */
export type NewRoom = {
  name: string;
  users: string[];
  /** Private. */
  type: boolean;
  readOnly: boolean;
  broadcast: boolean;
  encrypted: boolean;
};

/** A file that was sent to a room. */
export type ServerFile = {
  _id: string;
  name: string;
  description?: string;
  size?: number;
  type?: string;
  uploadedAt: string;
  url: string;
  userId: string;
  user?: Account;
  ts?: string;
};

/** Whoever writes to the team from its website. */
export type Visitor = {
  _id: string;
  username: string;
  name?: string;
  /** Hours from UTC. */
  utc?: number;
  visitorEmails?: { address: string }[];
  phone?: { phoneNumber: string }[];
  ip?: string;
  userAgent?: string;
  livechatData?: Record<string, string>;
};

export type Department = { _id: string; name: string };

/** One without departments belongs to all of them. */
export type Tag = { name: string; departments?: string[] };

export type CustomField = { _id: string; scope: 'visitor' | 'room'; visibility: string };
