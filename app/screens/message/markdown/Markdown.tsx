import { memo, useMemo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { LONGEST_PREVIEW } from '../plainPreview';
import { Blocks } from './Blocks';
import { isFewEmojis } from './fewEmojis';
import { MarkdownContext, type MarkdownContextValue } from './MarkdownContext';
import { type Block, type Inline, parseMarkdown } from './parse';

export type MarkdownProps = Omit<MarkdownContextValue, 'isLarge'> & {
  msg?: string | null;
  isEdited?: boolean;
  /** What stands around it is named by the same words. */
  isNamed?: boolean;
  /** Of the text as a whole, where `style` is of its letters. */
  areaStyle?: StyleProp<ViewStyle>;
};

/** The mark stands at the end of the last words, or on a line of its own. */
function markEdited(blocks: Block[]): Block[] {
  const last = blocks.at(-1);
  const hasWords = last?.type === 'paragraph' || last?.type === 'heading';
  const mark: Inline = { type: 'edited', isAfterWords: hasWords };
  if (!hasWords) return [...blocks, { type: 'paragraph', content: [mark] }];
  return [...blocks.slice(0, -1), { ...last, content: [...last.content, mark] }];
}

/** Whether its name says all of a text, which has nothing to press either. */
const isSaidByName = (text: string, blocks: Block[]): boolean =>
  text.length <= LONGEST_PREVIEW &&
  blocks.every(
    (block) =>
      block.type === 'paragraph' && block.content.every(({ type }) => type === 'text' || type === 'emoji'),
  );

/** A text with its markup drawn. For one line of plain text there is `plainPreview`. */
export const Markdown = memo(function Markdown({
  msg,
  isEdited,
  isNamed,
  areaStyle,
  ...look
}: MarkdownProps) {
  const { mentions, channels, navToRoomInfo, onLinkPress, numberOfLines, style } = look;
  const blocks = useMemo(() => parseMarkdown(msg ?? ''), [msg]);
  const context = useMemo(
    () => ({
      mentions,
      channels,
      navToRoomInfo,
      onLinkPress,
      numberOfLines,
      style,
      isLarge: isFewEmojis(blocks),
    }),
    [mentions, channels, navToRoomInfo, onLinkPress, numberOfLines, style, blocks],
  );
  if (blocks.length === 0) return null;
  return (
    <MarkdownContext value={context}>
      <View
        aria-hidden={isNamed && !isEdited && isSaidByName(msg ?? '', blocks)}
        style={[styles.blocks, areaStyle]}
      >
        <Blocks blocks={isEdited ? markEdited(blocks) : blocks} />
      </View>
    </MarkdownContext>
  );
});

const styles = StyleSheet.create({ blocks: { gap: 6 } });
