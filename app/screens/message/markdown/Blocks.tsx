/*
 * Draws the parsed blocks of a message as native views. BlockView picks a component by the block's
 * type, and quotes and lists hand their inner blocks back to Blocks, so nesting follows the parsed
 * tree. Colours come from the bubble, the text's style and line limit from the markdown context.
 * The depth of lists travels in a context of its own, since the components in between know nothing
 * of it.
 */
import { type ReactNode, createContext, useContext } from 'react';
import { Platform, ScrollView, StyleSheet, Text, type TextStyle, View } from 'react-native';

import { layoutDirection } from '@/platform/layoutDirection';
import { sharedStyles } from '@/ui/sharedStyles';

import { useBubbleColors } from '../bubbleColors';
import { InlineContent, MONOSPACE } from './InlineContent';
import { useMarkdown } from './MarkdownContext';
import { MarkdownTable } from './MarkdownTable';
import type { Block, Inline } from './parse';

/** Unseen. By itself the number of a point would read from left to right in every layout. */
const RIGHT_TO_LEFT = '\u200f';

/** How many lists the part stands in. */
const ListLevel = createContext(0);

/**
 * Blocks have no identity, so their place is the key: when the text changes, state inside a block
 * stays with the place and not with the words.
 */
export const Blocks = ({ blocks }: { blocks: Block[] }) =>
  blocks.map((block, index) => <BlockView key={index} block={block} />);

function BlockView({ block }: { block: Block }) {
  // A type without a case here would give undefined, and nothing would be drawn for it.
  switch (block.type) {
    case 'paragraph':
      return <Paragraph content={block.content} />;
    case 'heading':
      // Levels count from 1 and the table from 0, so level 2 takes the entry of size 22.
      return <Paragraph content={block.content} look={HEADINGS[block.level - 1]} />;
    case 'code':
      return <CodeBlock text={block.text} />;
    case 'rule':
      return <Rule />;
    case 'quote':
      return <Quote blocks={block.blocks} />;
    case 'list':
      return <List start={block.start} items={block.items} />;
    case 'table':
      return <MarkdownTable rows={block.rows} />;
  }
}

function Paragraph({ content, look }: { content: Inline[]; look?: TextStyle }) {
  const { bodyText } = useBubbleColors();
  const { numberOfLines, style, isLarge } = useMarkdown();
  // Later styles win: the large size beats the plain one, the host's style beats both, and a
  // heading's look comes last to keep its size. The line limit holds for each paragraph by itself,
  // not for the whole message.
  return (
    <Text
      numberOfLines={numberOfLines}
      style={[styles.text, isLarge && styles.large, { color: bodyText }, style, look]}
    >
      <InlineContent content={content} />
    </Text>
  );
}

/** Long lines are read by scrolling: broken, they would no longer be code. */
function CodeBlock({ text }: { text: string }) {
  const { bodyText, codeBackground } = useBubbleColors();
  return (
    <ScrollView horizontal style={[styles.codeBox, { backgroundColor: codeBackground }]}>
      <Text style={[styles.code, { color: bodyText }]}>{text}</Text>
    </ScrollView>
  );
}

function Rule() {
  const { codeBackground } = useBubbleColors();
  return <View style={[styles.rule, { backgroundColor: codeBackground }]} />;
}

function Quote({ blocks }: { blocks: Block[] }) {
  const { bubbleAuxiliary } = useBubbleColors();
  // The bar needs no height: a row stretches its children, so it grows with the column beside it.
  return (
    <View style={styles.row}>
      <View style={[styles.quoteBar, { backgroundColor: bubbleAuxiliary }]} />
      <Column>
        <Blocks blocks={blocks} />
      </Column>
    </View>
  );
}

/**
 * A list of three items from 8 ends at 10, which has two digits, so each number gets a width of 8
 * + 9 * 2 = 26 and the texts begin at one edge.
 */
function List({ start, items }: { start?: number; items: Block[][] }) {
  const { bodyText } = useBubbleColors();
  const { style } = useMarkdown();
  const level = useContext(ListLevel);
  // Compared with undefined because 0 is a number to start from as well.
  const isOrdered = start !== undefined;
  // The numbers of a list stand in one column, as wide as the longest.
  const width = isOrdered ? 8 + 9 * String(start + items.length - 1).length : 12;
  // The outermost list has level 0 and a filled bullet, the one inside it a hollow one, the third
  // a filled one again. Numbered lists count as levels too.
  const bullet = level % 2 === 0 ? '•' : '◦';
  const direction = layoutDirection.isRTL() ? RIGHT_TO_LEFT : '';
  return (
    <ListLevel value={level + 1}>
      <View style={styles.list}>
        {items.map((blocks, index) => (
          <View key={index} style={styles.row}>
            <Text style={[styles.text, styles.bullet, { color: bodyText }, style, { width }]}>
              {isOrdered ? `${direction}${start + index}.` : bullet}
            </Text>
            <Column>
              <Blocks blocks={blocks} />
            </Column>
          </View>
        ))}
      </View>
    </ListLevel>
  );
}

/**
 * Takes the width that the bar or bullet leaves. Without shrinking, a long text would run out of
 * the row instead of breaking.
 */
const Column = ({ children }: { children: ReactNode }) => <View style={styles.column}>{children}</View>;

/**
 * Brings its own line height, or the paragraph's 24 would stay: size 24 gives 33.6, rounded to 34.
 */
const heading = (fontSize: number, face: TextStyle): TextStyle => ({
  ...face,
  fontSize,
  lineHeight: Math.round(fontSize * 1.4),
});

/**
 * In the order of levels 1 to 6. The last is smaller than the body text of 16 and stands out by
 * its weight.
 */
const HEADINGS = [
  heading(24, sharedStyles.textBold),
  heading(22, sharedStyles.textBold),
  heading(20, sharedStyles.textSemibold),
  heading(18, sharedStyles.textSemibold),
  heading(16, sharedStyles.textMedium),
  heading(14, sharedStyles.textMedium),
];

/**
 * The bullet must not shrink, or a long text beside it would narrow the column that List has
 * worked out.
 */
const styles = StyleSheet.create({
  // Chinese characters fill their square: they need more air between the lines than Latin ones.
  text: { ...sharedStyles.textRegular, fontSize: 16, lineHeight: 24 },
  large: { fontSize: 30, lineHeight: 40 },
  // Code runs from left to right in every language.
  codeBox: { direction: 'ltr', flexGrow: 0, maxWidth: '100%', borderRadius: 4 },
  code: {
    textAlign: 'left',
    fontFamily: MONOSPACE,
    fontSize: 14,
    lineHeight: 20,
    paddingHorizontal: 8,
    paddingVertical: 6,
  },
  rule: { height: 1, marginVertical: 6 },
  row: { flexDirection: 'row' },
  column: { flexShrink: 1, flexGrow: 1, gap: 4 },
  quoteBar: { width: 2, borderRadius: 1, marginEnd: 5 },
  list: { gap: 2 },
  bullet: {
    flexShrink: 0,
    // Phones turn "right" round by themselves.
    textAlign: Platform.OS === 'web' ? ('end' as 'right') : 'right',
    marginEnd: 5,
  },
});
