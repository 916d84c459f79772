import { StyleSheet, Text, View } from 'react-native';

import { formatAttachmentUrl } from '@/client/credentials';
import type { Attachment } from '@/database';
import { formatMessageTime } from '@/lib/dates';
import { openLink } from '@/navigation/openLink';
import { useColors, useTheme } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { Markdown } from '../markdown/Markdown';
import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { fadeColor } from './fadeColor';

type Props = { attachment: Attachment; timeFormat?: string };

/** The server and its integrations may send anything in an attachment. */
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/** A quoted message, a file, or what an integration has to say. */
export function AttachmentCard({ attachment, timeFormat }: Props) {
  const { bubble, borderColor } = useColors();
  const onPress = useOpening(attachment);
  const color = textOf(attachment.color);
  const faded = color && fadeColor(color, 0.8);
  const text = textOf(attachment.text) || textOf(attachment.title);
  return (
    <>
      <MessagePartTouchable
        onPress={onPress}
        style={[styles.card, { backgroundColor: bubble, borderColor: faded ? color : borderColor }]}
        testID="message-attachment"
      >
        <View style={[styles.inside, { backgroundColor: faded || undefined }]}>
          <Title attachment={attachment} timeFormat={timeFormat} />
          <Markdown msg={text} style={styles.text} />
          <Fields fields={attachment.fields} />
        </View>
      </MessagePartTouchable>
      <Markdown msg={textOf(attachment.description)} style={styles.text} />
    </>
  );
}

/** What a press on the card does, if anything. */
function useOpening(attachment: Attachment): (() => void) | undefined {
  const { theme } = useTheme();
  const { user, baseUrl, jumpToMessage } = useMessageContext();
  const quoted = textOf(attachment.message_link);
  if (quoted) return jumpToMessage && (() => jumpToMessage(quoted));
  const link = textOf(attachment.title_link) || textOf(attachment.author_link);
  if (!link) return undefined;
  const isFile = attachment.type === 'file';
  return () => void openLink(isFile ? formatAttachmentUrl(link, user.id, user.token, baseUrl) : link, theme);
}

function Title({ attachment, timeFormat }: Props) {
  const { actionTintColor, bodyText, bubbleAuxiliary } = useColors();
  const author = textOf(attachment.author_name);
  const time = attachment.message_link && attachment.ts ? new Date(attachment.ts) : undefined;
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
  if (!Array.isArray(fields) || fields.length === 0) return null;
  return (
    <View style={styles.fields}>
      {fields.map(({ title, value, short }, index) => (
        <View key={index} style={short ? styles.half : styles.whole}>
          <Text style={[sharedStyles.textSemibold, styles.fieldTitle, { color: bodyText }]}>{title}</Text>
          <Markdown msg={textOf(value)} style={styles.text} />
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { maxWidth: '100%', borderWidth: 1, borderRadius: 6, overflow: 'hidden' },
  inside: { paddingHorizontal: 10, paddingVertical: 8, gap: 4 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  author: { flexShrink: 1, fontSize: 12, lineHeight: 18 },
  time: { fontSize: 12, lineHeight: 18 },
  text: { fontSize: 14, lineHeight: 21 },
  fields: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 6 },
  half: { width: '50%', paddingEnd: 10 },
  whole: { width: '100%' },
  fieldTitle: { fontSize: 14, lineHeight: 20 },
});
