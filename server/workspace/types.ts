export type Status = 'online' | 'away' | 'busy' | 'offline';

export type Coordinates = [longitude: number, latitude: number];

export interface User {
  _id: string;
  /** Empty until the user has chosen one. */
  username: string;
  name: string;
  /** SHA-256 of the password, hexadecimal; empty for accounts that nobody signs in to. */
  passwordDigest: string;
  /** Signing in with the password, and risky changes, need a code from an authenticator app too. */
  hasAuthenticator?: boolean;
  emails: { address: string; verified: boolean }[];
  /** Mobile number. */
  phone?: string;
  roles: string[];
  /** What others see now. */
  status: Status;
  /** What the user chose to be shown as while connected. */
  statusDefault: Status;
  statusText: string;
  statusLivechat?: 'available' | 'not-available';
  language: string;
  bio?: string;
  /** The picture the user has put in place of the drawn one; the tag changes with it. */
  avatar?: { type: string; content: Buffer };
  avatarETag?: string;
  /** Longitude and latitude that the user has last shared. */
  location?: Coordinates;
  /** Id of the user whose invitation brought this one. */
  invitedBy?: string;
  /** For end-to-end encryption; the private one is locked with a password that only the user knows. */
  encryptionKeys?: { public_key: string; private_key: string };
  customFields: Record<string, string>;
  preferences: Record<string, unknown>;
  createdAt: Date;
  _updatedAt: Date;
}

/** How a user is named inside messages and rooms. */
export type Author = Pick<User, '_id' | 'username' | 'name'>;

/** "c" public channel, "p" private group, "d" direct messages, "l" a visitor's conversation with the service desk. */
export type RoomType = 'c' | 'p' | 'd' | 'l';

export interface Room {
  _id: string;
  t: RoomType;
  name?: string;
  fname?: string;
  u: Author;
  ts: Date;
  /** Time of the last message. */
  lm?: Date;
  _updatedAt: Date;
  msgs: number;
  usersCount: number;
  lastMessage?: Message;
  topic?: string;
  description?: string;
  announcement?: string;
  ro: boolean;
  reactWhenReadOnly?: boolean;
  broadcast?: boolean;
  /** The code itself is kept apart, since room records go out to everyone. */
  joinCodeRequired?: boolean;
  /** Closed for good: nobody writes here any more. */
  archived?: boolean;
  /** User names of those who may not write here. */
  muted?: string[];
  /** Types of system messages that are hidden here. */
  sysMes?: string[];
  avatarETag?: string;
  encrypted?: boolean;
  /** Of the key that its messages are encrypted with. */
  e2eKeyId?: string;
  /** When its video call ends, unless those who take part prolong it. */
  jitsiTimeout?: Date;
  /** Members of direct messages. */
  uids?: string[];
  usernames?: string[];
  /** The room that a discussion belongs to. */
  prid?: string;
  /** The message that a discussion is about. */
  pmid?: string;
  teamId?: string;
  teamMain?: boolean;
  /** Whoever joins the team joins this room of it too. */
  teamDefault?: boolean;
  /** Of a visitor's conversation: who writes, who answers, and where it belongs. */
  v?: Pick<Author, '_id' | 'username'> & { status: Status };
  servedBy?: Pick<Author, '_id' | 'username'>;
  departmentId?: string;
  tags?: string[];
  livechatData?: Record<string, string>;
  /** False once the conversation is over, which its agent ended with a comment. */
  open?: boolean;
  closedAt?: Date;
  closingComment?: string;
}

export type Level = 'default' | 'all' | 'mentions' | 'nothing';

/** How one room notifies one member. */
export interface NotificationPreferences {
  disableNotifications: boolean;
  muteGroupMentions: boolean;
  hideUnreadStatus: boolean;
  desktopNotifications: Level;
  mobilePushNotifications: Level;
  emailNotifications: Level;
  audioNotifications: Level;
  audioNotificationValue: string;
  /** In seconds. */
  desktopNotificationDuration: number;
}

export interface Subscription extends Partial<NotificationPreferences> {
  _id: string;
  rid: string;
  u: Author;
  t: RoomType;
  name: string;
  fname: string;
  ts: Date;
  /** Last seen. */
  ls: Date;
  /** Last reply. */
  lr?: Date;
  _updatedAt: Date;
  open: boolean;
  f: boolean;
  alert: boolean;
  unread: number;
  userMentions: number;
  groupMentions: number;
  /** Threads the user follows that have unread replies. */
  tunread: string[];
  tunreadUser: string[];
  roles: string[];
  /** Ids of the users whose messages this one does not want to see. */
  ignored?: string[];
  /** The user has blocked the other one of direct messages, or was blocked. */
  blocker?: boolean;
  blocked?: boolean;
  /** The member has messages translated, and into which language. */
  autoTranslate?: boolean;
  autoTranslateLanguage?: string;
  prid?: string;
  teamId?: string;
  teamMain?: boolean;
  /** The copy of the room's key that only this member can read. */
  E2EKey?: string;
}

/** A file, or a message that is quoted. */
export interface Attachment {
  title?: string;
  title_link?: string;
  title_link_download?: boolean;
  type?: 'file';
  description?: string;
  image_url?: string;
  image_type?: string;
  image_size?: number;
  image_dimensions?: { width: number; height: number };
  audio_url?: string;
  audio_type?: string;
  audio_size?: number;
  video_url?: string;
  video_type?: string;
  video_size?: number;
  /** Address of the quoted message. */
  message_link?: string;
  text?: string;
  author_name?: string;
  author_icon?: string;
  ts?: Date;
  attachments?: Attachment[];
}

/** An address in a text, with what the page behind it says about itself. */
export interface Link {
  url: string;
  parsedUrl?: { protocol: string; host: string; hostname: string; pathname: string };
  meta?: Record<string, string>;
  headers?: { contentType: string };
  /** Shown in another way than as a preview. */
  ignoreParse?: boolean;
}

/** A text that blocks show; as markdown where its type says so. */
export interface BlockText {
  type: 'plain_text' | 'mrkdwn';
  text: string;
}

/** A control or picture inside a block. */
export interface BlockElement {
  type: string;
  actionId?: string;
  text?: BlockText;
  placeholder?: BlockText;
  value?: string;
  style?: 'primary' | 'secondary' | 'danger';
  options?: { value: string; text: BlockText }[];
  initialValue?: string | string[];
  initial_date?: string;
  multiline?: boolean;
  imageUrl?: string;
}

/** A piece of interactive content from an app. */
export interface Block {
  type: 'section' | 'actions' | 'context' | 'divider' | 'image' | 'input';
  blockId?: string;
  appId?: string;
  text?: BlockText;
  fields?: BlockText[];
  accessory?: BlockElement;
  /** In a context block also plain texts. */
  elements?: (BlockElement | BlockText)[];
  imageUrl?: string;
  element?: BlockElement;
  label?: BlockText;
  description?: BlockText;
  hint?: BlockText;
}

export interface Message {
  _id: string;
  rid: string;
  msg: string;
  ts: Date;
  _updatedAt: Date;
  u: Author;
  /** Type of a system message; absent on what people write. */
  t?: string;
  /** Of an encrypted message: nobody has read it on the way here. */
  e2e?: 'pending';
  /** The role that a system message tells of. */
  role?: string;
  /** Kept only while the workspace shows who has read what: somebody has not read it yet. */
  unread?: boolean;
  mentions: { _id: string; username: string; name?: string }[];
  channels: { _id: string; name: string }[];
  urls?: Link[];
  editedAt?: Date;
  editedBy?: Pick<Author, '_id' | 'username'>;
  attachments?: Attachment[];
  /** Shown in place of the text. */
  blocks?: Block[];
  file?: { _id: string; name: string; type: string };
  reactions?: Record<string, { usernames: string[] }>;
  /** The text in other languages, by their codes. */
  translations?: Record<string, string>;
  pinned?: boolean;
  pinnedAt?: Date;
  pinnedBy?: Pick<Author, '_id' | 'username'>;
  /** The thread this message replies to. */
  tmid?: string;
  tshow?: boolean;
  /** On the first message of a thread: number of replies, time of the last one, ids of its followers. */
  tcount?: number;
  tlm?: Date;
  replies?: string[];
  /** On the message that announces a discussion: its room, number of messages and time of the last one. */
  drid?: string;
  dcount?: number;
  dlm?: Date;
}

export interface Upload {
  _id: string;
  rid: string;
  userId: string;
  name: string;
  type: string;
  size: number;
  content: Buffer;
  uploadedAt: Date;
  dimensions?: { width: number; height: number };
}
