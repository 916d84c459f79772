/*
 * Renders the strip that shows which message is being answered: its author, its time, one line of
 * its content and a button that calls close. The component holds no state of its own: the caller
 * hands in the message, while the person, settings and colours come from hooks. The line of
 * content is worked out on each render from the message's words or attachment names, and a notice
 * takes its place once the message is gone.
 */
import { StyleSheet, Text, View } from 'react-native';

import { useIsGone } from '@/database';
import i18n from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { messageWords } from '@/lib/messageWords';
import { getSenderName } from '@/lib/rooms';
import { attachmentName } from '@/screens/message/parts/attachmentName';
import { plainPreview } from '@/screens/message/plainPreview';
import { usePerson } from '@/screens/shared/usePerson';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import type { Reply } from './composeMessage';

type Props = { message: Reply['message']; close: () => void };

/** The message being answered, above the field. */
export function ReplyingPreview({ message, close }: Props) {
  const colors = useColors();
  const settings = useAppSelector((state) => state.settings);
  // The cast narrows a general settings value; a setting that is absent reaches formatMessageTime
  // as undefined.
  const timeFormat = settings.Message_TimeFormat as string | undefined;
  const person = usePerson(message.u);
  // Without a person there is no author, and the name's Text stays empty while the time still
  // shows.
  const author = person && String(getSenderName(person, settings));
  // A server that keeps the place of what was deleted makes a notice of it.
  const isGone = useIsGone(message) || message.t === 'rm';
  // Words come first, then the first attachment name that isn't empty, then an empty string. With
  // no words and the names '' and 'plan.pdf', find(Boolean) passes over the first and gives
  // 'plan.pdf'.
  const text = messageWords(message) || message.attachments?.map(attachmentName).find(Boolean) || '';
  return (
    <View style={styles.row} testID="messagebox-replying">
      <View
        style={[
          styles.box,
          { backgroundColor: colors.chatComponentBackground, borderColor: colors.tintColor },
        ]}
      >
        <View style={styles.header}>
          <Text
            numberOfLines={1}
            style={[sharedStyles.textMedium, styles.author, { color: colors.tintColor }]}
          >
            {author}
          </Text>
          <Text style={[sharedStyles.textRegular, styles.time, { color: colors.auxiliaryText }]}>
            {formatMessageTime(message.ts, timeFormat)}
          </Text>
        </View>
        <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.text, { color: colors.bodyText }]}>
          {isGone ? i18n.t('Message_gone') : plainPreview(text)}
        </Text>
      </View>
      <Touchable
        onPress={close}
        accessibilityLabel={i18n.t('Cancel')}
        testID="messagebox-replying-close"
        style={styles.close}
      >
        <CustomIcon name="close" size={20} color={colors.auxiliaryText} />
      </Touchable>
    </View>
  );
}

/**
 * Only the author may shrink in the header, so a long name is cut off and the time keeps its
 * width.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingStart: 12, paddingTop: 8 },
  box: { flex: 1, borderRadius: 4, borderStartWidth: 3, paddingHorizontal: 10, paddingVertical: 6 },
  header: { flexDirection: 'row', alignItems: 'baseline' },
  author: { flexShrink: 1, fontSize: 16 },
  time: { fontSize: 12, marginStart: 8 },
  text: { fontSize: 14, lineHeight: 20, marginTop: 2 },
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
