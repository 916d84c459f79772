/*
 * Draws one emoji, a custom one as a picture and any other as text.
 */
import { Text } from 'react-native';

import { findEmoji } from '@/screens/message/emoji';
import { CustomEmoji } from '@/screens/message/emoji/CustomEmoji';
import { useColors } from '@/theme';

import type { EmojiChoice } from './frequentEmojis';

type Props = {
  emoji: EmojiChoice;
  /** Of a character's font. */
  fontSize: number;
  /** Of a picture. */
  size: number;
};

export function EmojiGlyph({ emoji, fontSize, size }: Props) {
  const { bodyText } = useColors();
  if (emoji.isCustom) return <CustomEmoji emoji={emoji} size={size} />;
  // A name that `findEmoji` has no character for is shown as it stands. Font scaling is off, so
  // the system's text size doesn't enlarge it.
  return (
    <Text allowFontScaling={false} numberOfLines={1} style={{ fontSize, color: bodyText }}>
      {findEmoji(emoji.content) ?? emoji.content}
    </Text>
  );
}
