import type { SubscriptionRecord } from '@/database';
import type { TextKey } from '@/i18n';
import { events } from '@/lib/log';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { Settings, User } from '@/shell/store/types';
import type { GlyphName } from '@/ui/CustomIcon';

/** What the user may do in the room, as far as an option depends on it. */
export const PERMISSIONS = ['delete-message', 'force-delete-message', 'pin-message'] as const;
export type Granted = Partial<Record<(typeof PERMISSIONS)[number], boolean>>;

/** All that decides which options a message has. */
export type Situation = {
  message: RowMessage;
  room: Partial<SubscriptionRecord>;
  /** Set where the screen shows a thread. */
  tmid?: string;
  user: Partial<User>;
  /** The user may not write in the room. */
  isReadOnly: boolean;
  settings: Settings;
  granted: Granted;
};

/** What the room's screen does for the options. */
export type ActionHost = {
  /** Begins an answer in the composer: in the message's thread, or as a quote. */
  replyInit: (message: RowMessage, inThread: boolean) => void;
};

type MessageOption = {
  title: (situation: Situation) => TextKey;
  icon: (situation: Situation) => GlyphName;
  danger?: boolean;
  event: string;
  isOffered: (situation: Situation) => boolean;
  run: (situation: Situation, host: ActionHost) => void;
};

const canWrite = ({ isReadOnly }: Situation) => !isReadOnly;

/** In the order in which the sheet shows them. */
const OPTIONS: MessageOption[] = [
  {
    title: () => 'Reply_in_Thread',
    icon: () => 'threads',
    event: events.ROOM_MSG_ACTION_REPLY,
    isOffered: canWrite,
    run: ({ message }, { replyInit }) => replyInit(message, true),
  },
  {
    title: () => 'Quote',
    icon: () => 'quote',
    event: events.ROOM_MSG_ACTION_QUOTE,
    isOffered: canWrite,
    run: ({ message }, { replyInit }) => replyInit(message, false),
  },
];

export const findMessageOptions = (situation: Situation) =>
  OPTIONS.filter(({ isOffered }) => isOffered(situation));
