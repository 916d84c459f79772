/*
 * Arranges a message row in one of two ways. Info lines, ignored messages and replies get a
 * compact row with a small picture and a single line or bubble; the others get the full row with
 * picture, name and parts, mirrored for the user's own messages. Both lie in a `MessageTouchable`
 * and share the look of a pending message and the mark of a failed one.
 */
import { StyleSheet, View } from 'react-native';

import type { MessageHost } from '../MessageHost';
import { nameAttachments } from '../parts/attachmentName';
import { AuthorAvatar } from './AuthorAvatar';
import { AuthorLine } from './AuthorLine';
import { Bubble } from './Bubble';
import { FailureMark } from './FailureMark';
import { InfoLine } from './InfoLine';
import { MessageParts } from './MessageParts';
import { MessageTouchable } from './MessageTouchable';
import { ReadMark } from './ReadMark';
import { ThreadLine } from './ThreadLine';
import type { RowFacts } from './types';

/**
 * Also the width kept for the small picture in compact rows, so that their words begin in line
 * with those of full rows.
 */
const AVATAR = 36;
const SMALL_AVATAR = 20;
const GAP = 10;
/** What is left free on the far side, so that one sees from afar who speaks. */
const FAR_SIDE = 24;

type Props = { facts: RowFacts; host: MessageHost; highlighted: boolean };

export function MessageLayout(props: Props) {
  const { facts, host } = props;
  const { isInfo, isIgnored, isReply, isOwn, isHeader, isPending, hasFailed } = facts;
  // Spread over the column in both layouts, so only the content fades and not the picture or the
  // marks.
  const pending = { style: isPending && styles.pending, testID: isPending ? 'message-pending' : undefined };

  if (isInfo || isIgnored || isReply) {
    // Nothing but the bubble shows here, and without words there is none.
    const names = facts.text ? '' : nameAttachments(facts.attachments);
    // A copy, so the facts of the message itself stay unchanged. Without text, the attachments'
    // names take its place; if there are none either, `isUnshown` keeps the bubble from vanishing
    // and makes it say so.
    const named = facts.text ? facts : { ...facts, text: names, isNames: true, isUnshown: !names };
    return (
      <MessageTouchable {...props} style={styles.compact}>
        {facts.isThreadNamed && <ThreadLine facts={facts} />}
        <View style={[styles.row, isInfo && styles.centered]}>
          <View style={styles.smallPlace}>
            {isHeader && <AuthorAvatar facts={facts} size={SMALL_AVATAR} />}
          </View>
          <View style={[styles.column, !isInfo && styles.speech, pending.style]} testID={pending.testID}>
            {isInfo ? <InfoLine facts={facts} /> : <Bubble facts={named} host={host} />}
          </View>
          {hasFailed && <FailureMark />}
        </View>
      </MessageTouchable>
    );
  }

  // The indent comes last in the list because it must override the row's padding. The read mark
  // needs `unread` to be exactly false: a message where it is undefined gets none.
  return (
    <MessageTouchable
      {...props}
      style={[styles.row, isOwn && styles.own, !isHeader && (isOwn ? styles.ownIndented : styles.indented)]}
    >
      {isHeader && (
        <View style={[styles.avatarPlace, !isOwn && styles.besideName]}>
          <AuthorAvatar facts={facts} size={AVATAR} />
        </View>
      )}
      <View
        style={[styles.column, styles.speech, isOwn && styles.ownColumn, pending.style]}
        testID={pending.testID}
      >
        {!isOwn && isHeader && <AuthorLine facts={facts} />}
        <MessageParts facts={facts} host={host} />
      </View>
      {hasFailed && <FailureMark />}
      {host.isReadReceiptEnabled && facts.message.unread === false && <ReadMark />}
    </MessageTouchable>
  );
}

/**
 * Without a picture the indent is 10 + 36 + 10 = 56, just where the words begin beside one. The
 * far side keeps 10 + 24 = 34 free, and `own` swaps the two sides along with the direction.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingStart: GAP, paddingEnd: GAP + FAR_SIDE, paddingVertical: 3, gap: GAP },
  own: { flexDirection: 'row-reverse', paddingStart: GAP + FAR_SIDE, paddingEnd: GAP },
  // The place of the author's picture stays free.
  indented: { paddingStart: GAP + AVATAR + GAP },
  ownIndented: { paddingEnd: GAP + AVATAR + GAP },
  centered: { alignItems: 'center' },
  compact: { paddingVertical: 2 },
  avatarPlace: { width: AVATAR },
  besideName: { paddingTop: 4 },
  smallPlace: { width: AVATAR, alignItems: 'flex-end' },
  column: { flexShrink: 1, alignItems: 'flex-start', gap: 4 },
  speech: { maxWidth: 320 },
  ownColumn: { alignItems: 'flex-end' },
  pending: { opacity: 0.3 },
});
