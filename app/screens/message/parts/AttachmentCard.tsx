/*
 * Draws one attachment as a bordered card, with its description beneath the card and outside the
 * pressable part. The body is settled before anything is drawn: words go through Markdown, failing
 * those a name is set as plain text, and failing both a bare link to the quoted message stands in.
 * A helper hook derives the press from the same attachment, while the title above the body and the
 * fields below it vanish when they have no data. User, base address and the jump to a message come
 * from the message context.
 */
import { StyleSheet, Text, View } from 'react-native';

import type { Attachment } from '@/database';
import i18n from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { useToday } from '@/lib/useToday';
import { openLink } from '@/navigation/openLink';
import { useColors, useTheme } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { Markdown } from '../markdown/Markdown';
import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { attachmentName, attachmentWords } from './attachmentName';
import { fadeColor } from './fadeColor';
import { openFile } from './openFile';

type Props = { attachment: Attachment; timeFormat?: string };

/** A quoted message, a file, or what an integration has to say. */
export function AttachmentCard({ attachment, timeFormat }: Props) {
  const { bubble, borderColor, bodyText } = useColors();
  const onPress = useOpening(attachment);
  const { color, description, attachments = [] } = attachment;
  // fadeColor takes 0.8 off the opacity, so an opaque #ff0000 becomes rgba(255,0,0,0.20). A string
  // that is no colour gives undefined, and then the border falls back to the theme as well,
  // because it tests faded and not color.
  const faded = color && fadeColor(color, 0.8);
  const isFile = attachment.type === 'file';
  // What was quoted may have no words of its own.
  const text =
    attachment.text || (!isFile && attachment.title) || attachments.map(attachmentWords).find(Boolean);
  // A file's title counts as a name and not as text, so the underscores of a_b_c.pdf are not read
  // as markup. For a quoted recording with the description "7", attachmentWords yields nothing and
  // attachmentName supplies the label with its seconds.
  const name = (isFile && attachment.title) || attachments.map(attachmentName).find(Boolean);
  // Nothing may be known but where it stands.
  const link = attachment.message_link && `[${i18n.t('Quote')}](${attachment.message_link})`;
  return (
    <>
      <MessagePartTouchable
        onPress={onPress}
        style={[styles.card, { backgroundColor: bubble, borderColor: faded ? color : borderColor }]}
        testID="message-attachment"
      >
        <View style={[styles.inside, { backgroundColor: faded || undefined }]}>
          <Title attachment={attachment} timeFormat={timeFormat} />
          {!text && name ? (
            <Text style={[sharedStyles.textRegular, styles.name, { color: bodyText }]}>{name}</Text>
          ) : (
            <Markdown msg={text || link} />
          )}
          <Fields fields={attachment.fields} />
        </View>
      </MessagePartTouchable>
      <Markdown msg={description} isNamed />
    </>
  );
}

/** What a press on the card does, if anything. */
function useOpening(attachment: Attachment): (() => void) | undefined {
  // Both hooks run before the first return, as their order must be the same on each render.
  const { theme } = useTheme();
  const { user, baseUrl, jumpToMessage } = useMessageContext();
  const { message_link: quoted, title_link, author_link } = attachment;
  // A quote does not fall through to its other links: without jumpToMessage the result is
  // undefined, even if title_link is set.
  if (quoted) return jumpToMessage && (() => jumpToMessage(quoted));
  // An empty title_link is passed over like a missing one, so author_link gets its turn.
  const link = title_link || author_link;
  if (!link) return undefined;
  if (attachment.type !== 'file') return () => void openLink(link, theme);
  return () => void openFile({ link, name: attachment.title, user, baseUrl, theme });
}

function Title({ attachment: { author_name: author, message_link, ts }, timeFormat }: Props) {
  // Has to stand before the return for a missing author, since a hook may not be skipped between
  // renders.
  useToday();
  const { actionTintColor, bodyText, bubbleAuxiliary } = useColors();
  // A time is shown for quoted messages alone; a ts without message_link is ignored.
  const time = message_link && ts ? new Date(ts) : undefined;
  if (!author) return null;
  return (
    <View style={styles.title}>
      <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.author, { color: bodyText }]}>
        <Text style={{ color: actionTintColor }}>引用：</Text>
        {author}
      </Text>
      {time ? (
        <Text style={[sharedStyles.textRegular, styles.time, { color: bubbleAuxiliary }]}>
          {formatMessageTime(time, timeFormat)}
        </Text>
      ) : null}
    </View>
  );
}

function Fields({ fields }: Pick<Attachment, 'fields'>) {
  const { bodyText } = useColors();
  // Covers both a missing list and an empty one, so no empty box adds a gap to the card.
  if (!fields?.length) return null;
  return (
    <View style={styles.fields}>
      {fields.map(({ title, value, short }, index) => (
        <View key={index} style={short ? styles.half : styles.whole}>
          <Text style={[sharedStyles.textSemibold, styles.fieldTitle, { color: bodyText }]}>{title}</Text>
          <Markdown msg={value} />
        </View>
      ))}
    </View>
  );
}

/**
 * Two short fields share a row of 280 as 140 each, of which 10 is padding; a long one takes a row
 * to itself.
 */
const styles = StyleSheet.create({
  card: { maxWidth: '100%', borderWidth: 1, borderRadius: 4, overflow: 'hidden' },
  inside: { paddingHorizontal: 10, paddingVertical: 8, gap: 4 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  author: { flexShrink: 1, fontSize: 12, lineHeight: 18 },
  time: { fontSize: 12, lineHeight: 18 },
  name: { fontSize: 16, lineHeight: 24 },
  // Halves need a whole.
  fields: { width: 280, maxWidth: '100%', flexDirection: 'row', flexWrap: 'wrap', rowGap: 6 },
  half: { width: '50%', paddingEnd: 10 },
  whole: { width: '100%' },
  fieldTitle: { fontSize: 14, lineHeight: 20 },
});
