/*
 * Draws the card of a discussion: a fixed note, the message's own text as its name, and a row that
 * leads inside. The row pairs a button labelled with the message count with the date from dlm, if
 * there is one. What a press does comes from the message context and not from the message.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { formatDateThreads } from '@/lib/dates';
import { useToday } from '@/lib/useToday';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { type RowMessage, useMessageContext } from '../MessageContext';
import { DISCUSSION, formatMessageCount } from '../systemMessages';
import { PartButton } from './PartButton';

/** Stands where a discussion was started, and leads into it. */
export function Discussion({ message: { msg, dcount, dlm } }: { message: RowMessage }) {
  const { bodyText, bubbleAuxiliary, bubble, borderColor } = useColors();
  useToday();
  // May be missing: the button with its count is then still drawn, but has no press handler.
  const { onDiscussionPress } = useMessageContext();
  return (
    <View style={[styles.card, { backgroundColor: bubble, borderColor }]}>
      <Text style={[sharedStyles.textRegular, styles.note, { color: bubbleAuxiliary }]}>
        {i18n.t('Started_discussion')}
      </Text>
      <Text style={[sharedStyles.textRegular, styles.name, { color: bodyText }]}>{msg}</Text>
      <View style={styles.row}>
        <PartButton
          icon="discussions"
          label={formatMessageCount(dcount, DISCUSSION)}
          onPress={onDiscussionPress}
        />
        {dlm ? (
          <Text style={[sharedStyles.textRegular, styles.date, { color: bubbleAuxiliary }]}>
            {formatDateThreads(dlm)}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/**
 * The row wraps, so on a narrow screen the date moves below the button instead of squeezing it.
 */
const styles = StyleSheet.create({
  card: { gap: 6, paddingHorizontal: 10, paddingVertical: 8, borderWidth: 1, borderRadius: 4 },
  note: { fontSize: 16, lineHeight: 24, fontStyle: 'italic' },
  name: { fontSize: 16, lineHeight: 24 },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 10 },
  date: { fontSize: 12, lineHeight: 18 },
});
