/*
 * Loads the read receipts of one message and lists its readers, each with the time of reading. The
 * request goes through useAnswer, which gives back an answer, a failure and a way to retry. As
 * long as there is no answer, FirstLoad takes the place of the list and receives both the failure
 * and the retry. Once there is one, the receipts that can be shown decide between a notice and the
 * list, whose rows are drawn by Reader.
 */
import { FlatList, StyleSheet, Text, View } from 'react-native';

import type { ChatClient } from '@/client/ChatClient';
import i18n from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import type { ScreenProps } from '@/navigation/types';
import { Avatar } from '@/screens/shared/Avatar';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import * as List from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * Taken from what the client's method returns, so a change of the answer's shape shows up here as
 * a type error.
 */
type Receipt = Awaited<ReturnType<ChatClient['getReadReceipts']>>['receipts'][number];

/** Who has read a message, and when. */
export function ReadReceiptsView({ route }: ScreenProps<'ReadReceiptsView'>) {
  const { messageId } = route.params;
  const { chatComponentBackground } = useColors();
  const { answer, failure, retry } = useAnswer(messageId, ({ client }) => client.getReadReceipts(messageId));
  // A reader without a username is left out, because Reader needs it for the avatar and the
  // handle. If that leaves nobody, the notice appears although the answer had receipts. The empty
  // array also stands in while there is no answer, which is why the rendering below tests the
  // answer before the length.
  const receipts = answer?.receipts.filter(({ user }) => user.username) ?? [];

  return (
    <ThemedSafeAreaView style={{ backgroundColor: chatComponentBackground }} testID="read-receipt-view">
      <ThemedStatusBar />
      {!answer ? (
        <FirstLoad failure={failure} onRetry={retry} />
      ) : !receipts.length ? (
        <Notice icon="check" title={i18n.t('No_Read_Receipts')} />
      ) : (
        <FlatList
          data={receipts}
          keyExtractor={({ _id }) => _id}
          renderItem={({ item }) => <Reader {...item} />}
          ItemSeparatorComponent={List.Separator}
          ListHeaderComponent={List.Separator}
          ListFooterComponent={List.Separator}
        />
      )}
    </ThemedSafeAreaView>
  );
}

/**
 * The handle is always shown, and it doubles as the title when the name is missing or empty.
 */
function Reader({ user: { name, username }, ts }: Receipt) {
  const { backgroundColor, titleText, auxiliaryText } = useColors();
  // The setting may be unset or an empty string; in both cases the time is formatted with 'LLL'
  // instead.
  const format = useAppSelector((state) => state.settings.Message_TimeAndDateFormat as string | undefined);
  const auxiliary = [sharedStyles.textRegular, { color: auxiliaryText }];
  return (
    <View style={[styles.row, { backgroundColor }]}>
      <Avatar text={username} size={40} />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.name, { color: titleText }]}>
            {name || username}
          </Text>
          <Text style={[auxiliary, styles.time]}>{formatMessageTime(new Date(ts), format || 'LLL')}</Text>
        </View>
        <Text numberOfLines={1} style={auxiliary}>{`@${username}`}</Text>
      </View>
    </View>
  );
}

/**
 * The name may shrink and the time may not, so a long name is cut to its one line while the time
 * stays whole. This needs the flex of 1 on the texts, which bounds the width that the two share.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 15, paddingVertical: 10 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: 12 },
  name: { flexShrink: 1, fontSize: 17 },
  time: { flexShrink: 0, fontSize: 12 },
});
