/*
 * Draws one thread in a list with its author, date, title, unread mark and reply summary. The
 * outer component follows the record and puts a boundary around the row, and the inner one gathers
 * the texts from the record, the store and the person's present name. A press anywhere on the row
 * hands the thread to onPress, while the summary has its own control for following the thread.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { type ThreadRecord, useRecord } from '@/database';
import i18n from '@/i18n';
import { formatDateThreads } from '@/lib/dates';
import { getSenderName } from '@/lib/rooms';
import { useToday } from '@/lib/useToday';
import { ThreadSummary } from '@/screens/message/parts/ThreadSummary';
import { plainPreview } from '@/screens/message/plainPreview';
import { toggleFollowThread } from '@/screens/room/toggleFollowThread';
import { Avatar } from '@/screens/shared/Avatar';
import { UnreadDot } from '@/screens/shared/UnreadDot';
import { usePerson } from '@/screens/shared/usePerson';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { threadTitle } from '@/sync/messages';
import { useColors } from '@/theme';
import { RowBoundary } from '@/ui/RowBoundary';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = {
  thread: ThreadRecord;
  /** Marks unread replies. */
  badgeColor?: string;
  /**
   * Receives the thread, so the list can give the same function to each row and doesn't need a new
   * one per row, which would defeat memo.
   */
  onPress: (thread: ThreadRecord) => void;
};

/** Who began a thread with what, and how it went on. */
export const ThreadItem = memo(function ThreadItem(props: Props) {
  // memo compares the record by identity, and a record can change without becoming another object.
  // Following it here brings such changes to the row, which isn't memoized itself.
  useRecord(props.thread);
  return (
    <RowBoundary>
      <ThreadRow {...props} />
    </RowBoundary>
  );
});

function ThreadRow({ thread, badgeColor, onPress }: Props) {
  const { id, tcount, replies } = thread;
  // Called for the render it causes and not for a value, as the date's wording can depend on which
  // day it is.
  useToday();
  const colors = useColors();
  const userId = useAppSelector((state) => getUserSelector(state).id);
  // Looks up the author as they are called now, so the name and the avatar don't stay at what the
  // thread was stored with. Without a person, the author is undefined.
  const person = usePerson(thread.u);
  const author = useAppSelector(({ settings }) => person && getSenderName(person, settings));
  // A thread without a title gives an empty string, which is also left out of the spoken label.
  const title = plainPreview(threadTitle(thread) ?? '');
  // Undefined without a timestamp; the label then skips it and leaves no stray comma.
  const date = thread.ts ? formatDateThreads(thread.ts) : undefined;
  const open = () => onPress(thread);
  // The outer Touchable takes the touches but is kept out of the tab order and isn't one
  // accessible element, which could hide the controls inside it. The empty inner one has the label
  // and lets touches through. With a badge colour, an author and a title but no date, three parts
  // are joined by commas. The visible lines are hidden from readers, who would otherwise hear the
  // same words twice.
  return (
    <Touchable
      accessible={false}
      accessibilityRole={undefined}
      tabIndex={-1}
      onPress={open}
      pressedStyle={{ backgroundColor: colors.bannerBackground }}
      style={[styles.row, sharedStyles.separatorBottom, { borderColor: colors.separatorColor }]}
      testID={`thread-messages-view-${thread.msg}`}
    >
      {/* Stands for the row with keys and readers. It lies behind the bell, which they reach too. */}
      <Touchable
        onPress={open}
        accessibilityLabel={[badgeColor && i18n.t('Unread'), author, date, title].filter(Boolean).join(', ')}
        style={styles.handle}
      />
      <Avatar text={person?.username} size={36} borderRadius={4} />
      <View style={styles.content}>
        <View aria-hidden style={styles.line}>
          <Text
            numberOfLines={1}
            style={[sharedStyles.textMedium, styles.author, { color: colors.titleText }]}
          >
            {author}
          </Text>
          <Text
            // As in the rooms list; with more, it would take the name's room.
            maxFontSizeMultiplier={1.3}
            style={[sharedStyles.textRegular, styles.date, { color: colors.auxiliaryText }]}
          >
            {date}
          </Text>
        </View>
        <View aria-hidden style={styles.line}>
          <Text
            numberOfLines={2}
            style={[sharedStyles.textRegular, styles.title, { color: colors.bodyText }]}
          >
            {title}
          </Text>
          {badgeColor ? <UnreadDot color={badgeColor} /> : null}
        </View>
        <ThreadSummary
          item={{ id, tcount, replies }}
          userId={userId}
          toggleFollowThread={toggleFollowThread}
          style={styles.summary}
        />
      </View>
    </Touchable>
  );
}

/**
 * In the first line only the author shrinks, so a long name is cut off and the date stays whole.
 * The handle covers the row without taking touches, and its outline is drawn inside the row's
 * edge.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingHorizontal: 15, paddingVertical: 12, gap: 12 },
  handle: { ...StyleSheet.absoluteFill, pointerEvents: 'none', outlineOffset: -2 },
  content: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  author: { flexShrink: 1, fontSize: 18, lineHeight: 24 },
  date: { flexShrink: 0, fontSize: 14 },
  title: { flex: 1, minWidth: 0, fontSize: 16, lineHeight: 22 },
  summary: { marginTop: 4 },
});
