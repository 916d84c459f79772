/*
 * Draws the runs within a paragraph as nested texts, emojis and pictures. InlineContent takes
 * links apart from the rest, and Piece chooses by the run's type. The address of a link is passed
 * down to its pieces, so that a picture inside does not make a second link. A picture that cannot
 * be drawn gives way to words.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { Platform, StyleSheet, Text, type TextStyle } from 'react-native';

import i18n from '@/i18n';
import { isValidURL } from '@/lib/isValidURL';
import { sharedStyles } from '@/ui/sharedStyles';

import { useBubbleColors } from '../bubbleColors';
import { Emoji } from '../emoji/Emoji';
import { useDrawing } from '../frozenPictures';
import { useMarkdown } from './MarkdownContext';
import { MarkdownLink } from './MarkdownLink';
import { Hashtag, Mention } from './Names';
import type { Inline, Mark, Run } from './parse';

/**
 * Phones take the name of one font, while a browser goes through the list until it finds one it
 * has.
 */
export const MONOSPACE = Platform.select({
  ios: 'Courier New',
  android: 'monospace',
  default: 'ui-monospace, Menlo, Consolas, monospace',
});

/** What stands within a paragraph, to be put inside its text. */
export const InlineContent = ({ content }: { content: Inline[] }) =>
  content.map((run, index) =>
    run.type === 'link' ? (
      <MarkdownLink key={index} href={run.href}>
        {run.runs.length > 0
          ? run.runs.map((inside, place) => <Piece key={place} run={inside} link={run.href} />)
          : run.href}
      </MarkdownLink>
    ) : (
      <Piece key={index} run={run} />
    ),
  );

type PieceProps = {
  run: Run;
  /** What it stands in leads there. */
  link?: string;
};

function Piece({ run, link }: PieceProps) {
  const { isLarge } = useMarkdown();
  switch (run.type) {
    case 'code':
      return <Code text={run.text} />;
    case 'image':
      return <Picture src={run.src} label={run.text} link={link} />;
    case 'edited':
      return <EditedMark isAfterWords={run.isAfterWords} />;
    case 'emoji':
      return <Emoji name={run.text} size={isLarge ? 30 : 20} style={lookOf(run.marks)} />;
    case 'mention':
      return (
        <Marked marks={run.marks}>
          <Mention name={run.text} />
        </Marked>
      );
    case 'hashtag':
      return (
        <Marked marks={run.marks}>
          <Hashtag name={run.text} />
        </Marked>
      );
    // Whatever arrives here must have marks and text, which the compiler checks once the cases
    // above are taken away.
    default:
      return <Marked marks={run.marks}>{run.text}</Marked>;
  }
}

/**
 * A mark is the name of a style below, so a new one needs its entry there. Several add up: strong
 * and del give bold letters struck through.
 */
const lookOf = (marks: Mark[]): TextStyle[] => marks.map((mark) => styles[mark]);

/**
 * Words without marks need no text of their own and take their look from the paragraph.
 */
const Marked = ({ marks, children }: { marks: Mark[]; children: React.ReactNode }) =>
  marks.length > 0 ? <Text style={lookOf(marks)}>{children}</Text> : children;

function Code({ text }: { text: string }) {
  const { codeBackground } = useBubbleColors();
  return <Text style={[styles.code, { backgroundColor: codeBackground }]}>{text}</Text>;
}

type PictureProps = Pick<PieceProps, 'link'> & { src: string; label: string };

/** Only a whole address of the web is loaded. */
function Picture({ src, label, link }: PictureProps) {
  // Keeps the address that failed and not just a flag, so that another picture in the same place
  // gets its own try.
  const [failed, setFailed] = useState<string>();
  const isOnWeb = /^https?:/i.test(src);
  const isWhole = isOnWeb && isValidURL(src);
  // Called on every path, as hooks must be. Without a whole address it is given undefined and
  // notes nothing.
  const { hasFrozen, onLoadEnd } = useDrawing(isWhole ? src : undefined);
  if (!isWhole || hasFrozen || failed === src) {
    // An empty place would tell nothing of what was meant.
    const words = label.trim() || link || (isOnWeb ? src : '');
    // Within a link the words are enough, for the link around them is pressed. An address that is
    // not of the web, such as a data one, leaves its label or nothing.
    return isOnWeb && link === undefined ? <MarkdownLink href={src}>{words}</MarkdownLink> : words;
  }
  // Without onLoadEnd the note would stand as long as the picture is shown, and a page ended
  // meanwhile for any reason would get the picture blamed.
  return (
    <Image
      source={src}
      onError={() => setFailed(src)}
      onLoadEnd={onLoadEnd}
      contentFit="contain"
      accessibilityLabel={label}
      style={styles.image}
    />
  );
}

/**
 * The space belongs to the mark, since on a line of its own it would only push the bracket in.
 */
function EditedMark({ isAfterWords }: { isAfterWords: boolean }) {
  const { bubbleAuxiliary } = useBubbleColors();
  return (
    <Text style={[styles.edited, { color: bubbleAuxiliary }]}>
      {`${isAfterWords ? ' ' : ''}(${i18n.t('edited')})`}
    </Text>
  );
}

/**
 * The picture's box has its size before anything is loaded, so the text around it does not jump.
 * In a narrow bubble only its width gives way.
 */
const styles = StyleSheet.create({
  emph: { fontStyle: 'italic' },
  strong: sharedStyles.textBold,
  del: { textDecorationLine: 'line-through' },
  code: { fontFamily: MONOSPACE, fontSize: 14, borderRadius: 4 },
  image: { width: 300, height: 300, maxWidth: '100%' },
  edited: { ...sharedStyles.textRegular, fontSize: 14 },
});
