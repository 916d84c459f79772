/*
 * Draws pages of messages that are shown outside their room, using the same row as a conversation
 * does. The host passed in decides what pressing a row does, and the empty element is handed on
 * for a list without messages. A message without text gets its time on a line below, since there
 * is no text for the time to stand beside.
 */
import type { ReactElement } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { formatMessageTime } from '@/lib/dates';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { MessageHost } from '@/screens/message/MessageHost';
import { MessageRow } from '@/screens/message/MessageRow';
import { PagedRows } from '@/screens/shared/PagedRows';
import type { PagesShown } from '@/screens/shared/usePages';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import type { Listed } from './kinds';

type Props = { pages: PagesShown<Listed>; host: MessageHost; empty: ReactElement };

/** Messages from anywhere in a room, each with its author and date. */
export function ListedMessages({ pages, host, empty }: Props) {
  return (
    <PagedRows
      pages={pages}
      renderItem={({ message }) => (
        <View>
          <MessageRow item={message} host={host} />
          {message.msg ? null : <Time message={message} host={host} />}
        </View>
      )}
      empty={empty}
    />
  );
}

/** Elsewhere it stands beside the text. */
function Time({ message: { ts, u }, host }: { message: RowMessage; host: MessageHost }) {
  const { bubbleAuxiliary } = useColors();
  // Puts the time of the user's own messages at the right-hand end of the row. A message without
  // an author counts as somebody else's, unless the user has no id either.
  const isOwn = u?._id === host.user.id;
  return (
    <Text
      style={[sharedStyles.textRegular, styles.time, isOwn && styles.ownTime, { color: bubbleAuxiliary }]}
    >
      {formatMessageTime(ts, host.timeFormat)}
    </Text>
  );
}

const styles = StyleSheet.create({
  // Below the message, beside its author's picture.
  time: { fontSize: 12, lineHeight: 18, marginHorizontal: 56 },
  ownTime: { alignSelf: 'flex-end' },
});
