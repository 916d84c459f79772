import { useRef } from 'react';
import { type ScrollView, StyleSheet } from 'react-native';

import { UserItem } from '@/screens/shared/UserItem';
import type { SelectedUser } from '@/store/types';
import { useColors } from '@/theme';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { Strip } from '@/ui/Strip';

type Props = { users: SelectedUser[]; onPress: (user: SelectedUser) => void };

/** Those who have been chosen, the latest in view. */
export function SelectedUsersStrip({ users, onPress }: Props) {
  const { auxiliaryBackground, separatorColor } = useColors();
  const strip = useRef<ScrollView>(null);
  return (
    <Strip
      ref={strip}
      onContentSizeChange={() => strip.current?.scrollToEnd({ animated: true })}
      style={[styles.strip, { backgroundColor: auxiliaryBackground, borderColor: separatorColor }]}
      {...scrollPersistTaps}
    >
      {users.map((user) => (
        <UserItem
          key={user.name}
          name={user.fname || user.name}
          username={user.name}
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
  user: { maxWidth: 200 },
});
