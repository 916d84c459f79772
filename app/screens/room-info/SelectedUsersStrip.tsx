import { useRef } from 'react';
import { type ScrollView, StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { ROW_HEIGHT, UserItem } from '@/screens/shared/UserItem';
import type { SelectedUser } from '@/store/types';
import { useColors } from '@/theme';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { sharedStyles } from '@/ui/sharedStyles';
import { Strip } from '@/ui/Strip';

type Props = { users: SelectedUser[]; onPress: (user: SelectedUser) => void };

/**
 * Those who have been chosen, the latest in view. It has its place from the start: the first of them would push away the
 * people below, and the next press would hit the same one again.
 */
export function SelectedUsersStrip({ users, onPress }: Props) {
  const { auxiliaryBackground, auxiliaryText, separatorColor } = useColors();
  const strip = useRef<ScrollView>(null);
  return (
    <Strip
      ref={strip}
      onContentSizeChange={() => strip.current?.scrollToEnd({ animated: true })}
      style={[styles.strip, { backgroundColor: auxiliaryBackground, borderColor: separatorColor }]}
      contentContainerStyle={styles.content}
      {...scrollPersistTaps}
    >
      {users.length === 0 && (
        <Text style={[sharedStyles.textRegular, styles.hint, { color: auxiliaryText }]}>
          {i18n.t('Select_Users')}
        </Text>
      )}
      {users.map((user) => (
        <UserItem
          key={user.name}
          name={user.fname || user.name}
          username={user.name}
          isChosen
          isMarked={false}
          onPress={() => onPress(user)}
          style={styles.user}
          testID={`selected-user-${user.name}`}
        />
      ))}
    </Strip>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, borderBottomWidth: StyleSheet.hairlineWidth },
  content: { minHeight: ROW_HEIGHT, alignItems: 'center' },
  hint: { fontSize: 14, marginHorizontal: 15 },
  user: { maxWidth: 200 },
});
