/*
 * Draws the words of a message and its time in a coloured bubble. `Bubble` decides whether there
 * is anything to draw and tells the parts below whose message it is, `Filled` paints the ground
 * and the time, and `Words` chooses between a substitute, a one-line preview and full Markdown.
 * `findSubstitute` also serves the label for screen readers, so that what is seen and what is said
 * agree.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { E2E_MESSAGE_TYPE } from '@/lib/e2e';
import { sharedStyles } from '@/ui/sharedStyles';

import { OwnBubbleContext, useBubbleColors } from '../bubbleColors';
import { Markdown } from '../markdown/Markdown';
import { useMessageContext } from '../MessageContext';
import type { MessageHost } from '../MessageHost';
import { plainPreview } from '../plainPreview';
import { EncryptionMark } from './EncryptionMark';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; host: MessageHost };

/** The text of a message with the time it was written. */
export function Bubble(props: Props) {
  const { text, isOwn, isUnshown, message } = props.facts;
  // A message without text still gets its bubble if it is unshown, because a substitute then
  // stands in it.
  if (!text && !isUnshown) return null;
  // `Filled` is a component of its own so that its hooks run below this provider; a hook called
  // here would not see the value.
  const bubble = (
    <OwnBubbleContext value={isOwn}>
      <Filled {...props} />
    </OwnBubbleContext>
  );
  if (message.t !== E2E_MESSAGE_TYPE) return bubble;
  // The bubble's side may shrink, so a long text wraps instead of pushing the mark out of the row.
  return (
    <View style={[styles.marked, isOwn && styles.own]}>
      <View style={styles.beside}>{bubble}</View>
      <EncryptionMark />
    </View>
  );
}

function Filled({ facts, host }: Props) {
  const { bubble, borderColor, bubbleTime } = useBubbleColors();
  const { message, isOwn, isHeader, isReply } = facts;
  const ground = { backgroundColor: bubble, borderColor };
  // The tail has the bubble's own ground so that both look like one shape. It marks only an own
  // message with a header that is no reply.
  return (
    <View style={[styles.bubble, ground]}>
      {isOwn && isHeader && !isReply && <View style={[styles.tail, { backgroundColor: bubble }]} />}
      <Words facts={facts} />
      <Text aria-hidden style={[sharedStyles.textRegular, styles.time, { color: bubbleTime }]}>
        {formatMessageTime(message.ts, host.timeFormat)}
      </Text>
    </View>
  );
}

/** What stands in place of a message's words. */
export function findSubstitute({ isIgnored, isEncrypted, isUnshown }: RowFacts): TextKey | undefined {
  // The order matters: a message that is both ignored and encrypted is announced as ignored.
  if (isIgnored) return 'Message_Ignored';
  if (isEncrypted) return 'Encrypted_message';
  return isUnshown ? 'Message_not_shown' : undefined;
}

/** The message as a whole is named by its words: where they hold nothing else, they are said only once. */
function Words({ facts }: Pick<Props, 'facts'>) {
  const { bodyText, bubbleAuxiliary } = useBubbleColors();
  const { navToRoomInfo, onLinkPress } = useMessageContext();
  const { message, text, isNames, isReply } = facts;
  const substitute = findSubstitute(facts);
  if (substitute) {
    return (
      <Text
        aria-hidden
        style={[sharedStyles.textRegular, styles.words, styles.substitute, { color: bubbleAuxiliary }]}
      >
        {i18n.t(substitute)}
      </Text>
    );
  }
  // Names of attachments are shown as they are: `plainPreview` would take their underscores for
  // marks and turn `__init__` into `init`.
  if (isReply) {
    return (
      <Text
        aria-hidden
        numberOfLines={1}
        style={[sharedStyles.textRegular, styles.words, styles.preview, { color: bodyText }]}
      >
        {isNames ? text : plainPreview(text)}
      </Text>
    );
  }
  return (
    <Markdown
      msg={text}
      isNamed
      isEdited={Boolean(message.editedBy?.username)}
      mentions={message.mentions}
      channels={message.channels}
      navToRoomInfo={navToRoomInfo}
      onLinkPress={onLinkPress}
      areaStyle={styles.words}
    />
  );
}

/**
 * In the bubble the time stands beside a short text and wraps below one that fills the line. The
 * tail is a square of 9 turned by 45 degrees, whose centre lies about on the bubble's edge, so
 * that half of it sticks out as a point.
 */
const styles = StyleSheet.create({
  marked: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 6 },
  own: { flexDirection: 'row-reverse' },
  beside: { flexShrink: 1 },
  bubble: {
    maxWidth: '100%',
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    alignItems: 'flex-end',
    columnGap: 8,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderWidth: 1,
    borderRadius: 6,
  },
  tail: {
    position: 'absolute',
    top: 10,
    end: -5,
    width: 9,
    height: 9,
    transform: [{ rotate: '45deg' }],
  },
  words: { flexShrink: 1, flexGrow: 1 },
  preview: { fontSize: 16, lineHeight: 24 },
  substitute: { fontSize: 16, fontStyle: 'italic' },
  time: { fontSize: 12, lineHeight: 18 },
});
