import type { ServerContext } from '@/sync/context';

import { type EmojiChoice, loadFrequentEmojis } from '../EmojiPicker';

const USUAL = ['clap', '+1', 'heart_eyes', 'grinning', 'thinking_face', 'smiley'];

/** A button with the space on both its sides. */
const BUTTON_WIDTH = 52;
const ROW_PADDING = 16;

/** How many fit beside the button that offers all others. */
export function countQuickReactions(
  window: { width: number; height: number },
  isMasterDetail: boolean,
): number {
  const isNarrow = isMasterDetail || window.width > window.height;
  const width = isNarrow ? window.width / 2 : window.width;
  return Math.max(Math.floor((width - ROW_PADDING) / BUTTON_WIDTH) - 1, 0);
}

/** The most used first, then the usual ones. */
export const loadQuickReactions = async (context: ServerContext): Promise<EmojiChoice[]> => [
  ...(await loadFrequentEmojis(context)),
  ...USUAL.map((content) => ({ content, isCustom: false })),
];
