import type { Attachment } from '@/database';

import type { MessageBlockAction } from './blocks/MessageBlocks';
import type { MessageContextValue, RowMessage } from './MessageContext';

/** What a list of messages knows of its place and does for its rows. The rows of a list share one. */
export type MessageHost = Pick<
  MessageContextValue,
  'user' | 'baseUrl' | 'navToRoomInfo' | 'toggleFollowThread' | 'onEncryptedPress' | 'callJitsi'
> & {
  /** Messages of one author stand together when they are less than this many seconds apart. */
  groupingPeriod?: number;
  timeFormat?: string;
  useRealName?: boolean;
  /** Marks what all others have read. */
  isReadReceiptEnabled?: boolean;
  archived?: boolean;
  broadcast?: boolean;
  /** The list shows one thread, or messages out of their place. */
  isThreadRoom?: boolean;
  /** Set where messages are translated. */
  translationLanguage?: string;
  /** Ids of users whose messages are hidden until they are pressed. */
  ignored?: string[];
  findThreadBadgeColor?: (messageId: string) => string | undefined;

  /** In place of what a press on a row does by itself. */
  onPress?: (message: RowMessage) => void;
  onLongPress?: (message: RowMessage) => void;
  /** Takes the address of a message that this one quotes. */
  jumpToMessage?: (url: string, message: RowMessage) => void;
  onErrorPress?: (message: RowMessage) => void;
  onReactionPress?: (emoji: string, messageId: string) => void;
  onReactionLongPress?: (message: RowMessage) => void;
  reactionInit?: (message: RowMessage) => void;
  onDiscussionPress?: (message: RowMessage) => void;
  onThreadPress?: (message: RowMessage) => void;
  replyBroadcast?: (message: RowMessage) => void;
  /** Tells an app what the user did with its blocks in a message. */
  blockAction?: (action: MessageBlockAction) => Promise<unknown>;
  showAttachment?: (attachment: Attachment) => void;
  /** Where rows aren't messages themselves, but files: which message one came with. */
  findMessageId?: (row: RowMessage) => Promise<string>;
};
