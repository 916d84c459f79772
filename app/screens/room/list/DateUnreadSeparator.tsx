/*
 * Draws the divider above a message that begins a day, is the first unread one, or both. A day
 * alone is a centred chip; with unread, the label, a line and the date, if there is one, share a
 * row in the danger colour.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { formatDay } from '@/lib/dates';
import { useToday } from '@/lib/useToday';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

type Props = {
  /** Set above the first message of a day. */
  ts?: Date;
  /** Above the first message that the user has not seen. */
  unread: boolean;
};

export const DateUnreadSeparator = memo(function DateUnreadSeparator({ ts, unread }: Props) {
  // The value isn't read here. Props stay the same as time passes, so memo by itself would never
  // bring a redraw.
  useToday();
  const { dangerColor, dateChip, dateChipText } = useColors();
  const date = ts && formatDay(ts);
  // This branch draws its chip without looking at the date, so it counts on ts being set whenever
  // unread is false.
  if (!unread) {
    return (
      <View style={styles.row}>
        <Text
          style={[
            sharedStyles.textRegular,
            styles.text,
            styles.chip,
            { backgroundColor: dateChip, color: dateChipText },
          ]}
        >
          {date}
        </Text>
      </View>
    );
  }
  const text = [sharedStyles.textMedium, styles.text, { color: dangerColor }];
  return (
    <View style={[styles.row, styles.unread]} testID="room-view-unread">
      <Text style={text}>{i18n.t('unread_messages')}</Text>
      <View style={[styles.line, { backgroundColor: dangerColor }]} />
      {date ? <Text style={text}>{date}</Text> : null}
    </View>
  );
});

/**
 * The line takes whatever width the texts leave, so it reaches the edge when no date follows.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 20,
    marginBottom: 4,
  },
  unread: { paddingHorizontal: 14 },
  text: { fontSize: 12 },
  chip: { borderRadius: 15, overflow: 'hidden', paddingHorizontal: 12, paddingVertical: 4 },
  line: { flex: 1, height: 1, marginHorizontal: 14 },
});
