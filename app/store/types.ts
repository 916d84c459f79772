// Records that travel in actions and stand in the state. What a failed call threw is `unknown`.

export type UserStatus = 'online' | 'away' | 'busy' | 'offline';

/** The logged-in user. Restored from storage or not yet logged in, it has only some of these. */
export type User = {
  id: string;
  token: string;
  username?: string;
  name?: string;
  language?: string;
  status?: UserStatus;
  statusText?: string;
  customFields?: Record<string, unknown>;
  statusLivechat?: string;
  emails?: { address: string; verified?: boolean }[];
  roles?: string[];
  avatarETag?: string;
  isFromWebView?: boolean;
  showMessageInMainThread?: boolean;
};

/** The room whose screen the user has before them, or the thread of it. */
export type RoomInFront = { rid: string; tmid?: string };

export type Credentials =
  | { resume: string }
  | { user: string; password: string }
  | { mobile: string; code: string }
  /** What another service vouched for the user with, as the chat server takes it. */
  | { external: Record<string, unknown> };

/** A way to log in that the server offers, with whatever else the server sent about it. */
export type LoginService = { name: string; authType: string; [field: string]: unknown };
export type LoginServices = Record<string, LoginService>;

export type SettingValue = string | boolean | number | unknown[] | Record<string, unknown> | null | undefined;
export type Settings = Record<string, SettingValue>;

export type ShareServer = { server?: string; version?: string | null };
export type ShareUser = Partial<Pick<User, 'id' | 'token' | 'username' | 'roles'>>;

export type SortPreferences = {
  sortBy: string;
  groupByType: boolean;
  showFavorites: boolean;
  showUnread: boolean;
};

export type Presence = Pick<User, 'status' | 'statusText'>;
export type ActiveUsers = Record<string, Presence>;

export type CustomEmojis = Record<string, { name: string; extension: string }>;
export type Permissions = Record<string, string[]>;
export type Roles = Record<string, string>;

export type EncryptionBanner = 'REQUEST_PASSWORD' | 'SAVE_PASSWORD' | null;

export type UnreadCounts = {
  all: number;
  direct: number;
  teams: number;
  channels: number;
  discussions: number;
};

/** What leaving or deleting needs to know of a room. */
export type RoomToLeave = { rid: string; t: string; name?: string; teamId?: string };
export type TransferData = { roomId: string; userId?: string; departmentId?: string };

/** An omnichannel request waiting for an agent. */
export type Inquiry = {
  _id: string;
  rid: string;
  t?: string;
  name?: string;
  fname?: string;
  status?: string;
  v?: { status?: string; [field: string]: unknown };
};

export type SelectedUser = { _id?: string; /** The user name. */ name: string; fname?: string };

export type NewChannel =
  | { group: true }
  | {
      name: string;
      users: string[];
      type: boolean;
      readOnly: boolean;
      broadcast: boolean;
      encrypted: boolean;
      isTeam: boolean;
      teamId?: string;
    };
export type NewDiscussion = {
  prid: string;
  pmid?: string;
  t_name: string;
  reply: string;
  users: string[];
  encrypted?: boolean;
};
export type CreatedRoom = { rid: string; t?: string; prid?: string; [field: string]: unknown };

export type Invite = { url: string; expires?: string | null; maxUses: number; uses: number };
export type InviteParams = { days?: number; maxUses?: number };

export type SendCodeResult = { success?: boolean; msg?: string; result?: unknown };

export type BroadcastMessage = { id: string; u: { _id: string; username: string; name?: string } };

/** What a link or an opened notification points to. */
export type LinkParams = {
  host?: string;
  rid?: string;
  path?: string;
  messageId?: string;
  token?: string;
  type?: string;
  credentialToken?: string;
  credentialSecret?: string;
  isCall?: boolean | string;
};
