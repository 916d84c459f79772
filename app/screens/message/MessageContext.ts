import { createContext, useContext } from 'react';

import type { MessageRecord, ThreadMessageRecord, ThreadRecord } from '@/database';

/** A message in a list: of a room's history, of a thread, or the head of a thread. */
export type RowMessage = MessageRecord | ThreadMessageRecord | ThreadRecord;

export type MessageContextValue = {
  /** The signed-in user. */
  user: { id?: string; username?: string; token?: string; name?: string };
  /** What the server has this message under. */
  findMessageId?: () => Promise<string>;
  /** The server's address. */
  baseUrl: string;
  onPress?: () => void;
  onLongPress?: () => void;
  onErrorPress?: () => void;
  reactionInit?: () => void;
  onReactionPress?: (emoji: string) => void;
  onReactionLongPress?: () => void;
  onEncryptedPress?: () => void;
  onDiscussionPress?: () => void;
  replyBroadcast?: () => void;
  /** Joins the room's call. */
  /** Answers once the call has opened, or won't. */
  callJitsi?: () => Promise<void>;
  /** Absent where room information can't be opened. */
  navToRoomInfo?: (room: { t: string; rid: string }) => void;
  onLinkPress?: (url: string) => void;
  /** Takes the address of a message, such as a quote names. */
  jumpToMessage?: (url: string) => void;
  /** The colour that marks unread replies in the message's thread. */
  threadBadgeColor?: string;
  toggleFollowThread?: (isFollowing: boolean, tmid: string) => void;
  /** Ids of the users who follow the message's thread. */
  replies?: string[];
};

/** What the row of one message hands to the parts inside it. An act that the host can't do is absent. */
export const MessageContext = createContext<MessageContextValue>({ user: {}, baseUrl: '' });

export const useMessageContext = () => useContext(MessageContext);
