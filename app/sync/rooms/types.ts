import type { MessagePayload } from '../messages/types';
import type { Time } from '../syncTime';

/** What the server keeps of a room for one of its members. */
export type SubscriptionPayload = {
  _id: string;
  rid: string;
  name?: string;
  fname?: string;
  ts?: Time;
  _updatedAt?: Time;
  /** Last reply. */
  lr?: Time;
  roles?: string[];
  ignored?: string[];
  /** The copy of the room's key for this member. */
  E2EKey?: string;
  [field: string]: unknown;
};

/** What the server keeps of a room for everybody. */
export type RoomPayload = {
  _id: string;
  _updatedAt?: Time;
  /** Last message. */
  lm?: Time;
  lastMessage?: MessagePayload;
  muted?: (string | null)[];
  /** Of the key that it is encrypted with. */
  e2eKeyId?: string;
  [field: string]: unknown;
};
