/*
 * Draws a one-line link with the title of the thread that a reply belongs to. The title comes from
 * a hook that may have to look it up, so the line can first show without one and fill in later.
 * Pressing it runs the message's own press handler from the context.
 */
import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { useMessageContext } from '../MessageContext';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { plainPreview } from '../plainPreview';
import type { RowFacts } from './types';
import { useThreadTitle } from './useThreadTitle';

/** The thread that a reply belongs to, and the way to it. */
export function ThreadLine({ facts: { message } }: { facts: RowFacts }) {
  const { actionTintColor, auxiliaryText } = useColors();
  // Undefined in an archived room, which disables the line.
  const { onPress } = useMessageContext();
  // Kept raw for the test id, while the label and the visible text get the plain preview of it.
  const title = useThreadTitle(message);
  return (
    <MessagePartTouchable
      disabled={!onPress}
      onPress={onPress}
      accessibilityLabel={`${i18n.t('Thread')}: ${plainPreview(title)}`}
      style={styles.line}
      testID={`message-thread-replied-on-${title}`}
    >
      <CustomIcon name="threads" size={20} color={actionTintColor} />
      <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.title, { color: actionTintColor }]}>
        {plainPreview(title)}
      </Text>
      <CustomIcon name="chevron-right" size={20} color={auxiliaryText} />
    </MessagePartTouchable>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 26,
    paddingEnd: 10,
    paddingTop: 6,
    paddingBottom: 9,
  },
  title: { flexShrink: 1, fontSize: 16 },
});
