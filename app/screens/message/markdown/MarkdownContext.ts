import { createContext, useContext } from 'react';
import type { StyleProp, TextStyle } from 'react-native';

import type { PersonRef } from '@/database';

export type MarkdownContextValue = {
  /** Whom and what the message's names stand for. */
  mentions?: PersonRef[];
  channels?: { _id: string; name: string }[];
  navToRoomInfo?: (room: { t: string; rid: string }) => void;
  /** In place of opening the link. */
  onLinkPress?: (url: string) => void;
  numberOfLines?: number;
  /** Of all text. */
  style?: StyleProp<TextStyle>;
  /** The message is a few emojis and nothing else. */
  isLarge?: boolean;
};

export const MarkdownContext = createContext<MarkdownContextValue>({});

export const useMarkdown = () => useContext(MarkdownContext);
