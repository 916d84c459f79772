import mitt from 'mitt';

import type { TextKey } from '@/i18n/tables/chinese';
import type { KeyPress } from '@/platform/keyCommands.types';

/** A server refused a call until the user gives a second factor; exactly one of the two answers it. */
export type TwoFactorRequest = {
  /** The address of that server. */
  server: string;
  /** Whose code it wants, where that is known: the name that the login was typed with, or the user's own. */
  account?: string;
  /** "totp", "email", "password", or whatever else the server named. */
  method?: string;
  /** The previous answer was wrong. */
  invalid: boolean;
  /** Nobody waits for the answer any more. */
  ended: AbortSignal;
  submit(code: string): void;
  cancel(): void;
};

/** The app is locked until the user has shown who they are, by the passcode or where offered by biometrics. */
export type UnlockRequest = { submit(isRecognised: boolean): void; hasBiometry: boolean };

/** The user shall choose a passcode; exactly one of the two answers it. */
export type PasscodeRequest = {
  /** There is one already. Only who knows it may choose another. */
  isChange: boolean;
  submit(passcode: string): void;
  cancel(): void;
  /** It can't be refused. */
  force: boolean;
};

/** A message that came while the app is open, to be shown in passing. */
export type InAppNotification = {
  title?: string;
  text: string;
  /** The key of the room's picture; absent when the room is not known here. */
  avatar?: string;
  payload: {
    /** The message's. */
    _id?: string;
    rid?: string;
    /** The type of the room. */
    type?: string;
    name?: string;
    prid?: string;
    sender?: { _id: string; username?: string; name?: string };
    message?: { msg?: string; t?: string };
    [field: string]: unknown;
  };
};

/** App-wide events by name, each with one payload. Later features add theirs here. */
export type AppEvents = {
  Toast: { message: string };
  /** Pressed on a tablet's hardware keyboard. Whoever acts on it takes it: see `onKeyCommand`. */
  KEY_COMMAND: { event: KeyPress; take: () => void };
  TWO_FACTOR: TwoFactorRequest;
  LOCAL_AUTHENTICATE: UnlockRequest;
  CHANGE_PASSCODE: PasscodeRequest;
  /** The session stands, for the first time or again: what waited for the server or failed may go on. */
  LOGGED_IN: void;
  /** The user has named the person who invited them. */
  INVITER_NAMED: void;
  /** The user's rooms are listed, or it shows that there are none. */
  ROOMS_SHOWN: void;
  /** The app shows its user something else than they were at. What that offered to do goes with it. */
  LED_AWAY: void;
  /** The current server is out of use: what it told or asked the user goes with it. */
  SERVER_LEFT: void;
  /** Fills the new-server screen, where it is open, and connects. */
  NewServer: { server: string };
  NotificationInApp: InAppNotification;
  /** The user no longer belongs to a room, and did not leave it here. */
  ROOM_REMOVED: { rid: string };
  /** What hung on a message that was deleted, by the addresses that the message gave. */
  MEDIA_REMOVED: { urls: string[] };
  /** What has kept a message from reaching the server. It is about to be marked as failed. */
  NOT_SENT: { error: unknown };
  /** A message stays here: its room is encrypted, and the reason keeps it from being so. It is about to be marked as failed. */
  NOT_ENCRYPTED: { id: string; rid: string; reason: TextKey };
  /** The encryption password that the user entered has been tried, with whatever outcome. */
  PASSWORD_TRIED: void;
  /** What a database holds belongs to another person by now, or was removed as at a logout: in another page. */
  DATA_LOST: { database: object };
  /** What an app on the server answers to a form of it that is open, by the form's id. */
  [formAnswer: `form:${string}`]: object;
};

export const AppEventEmitter = mitt<AppEvents>();
