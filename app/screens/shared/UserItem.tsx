import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { growWithText } from '@/ui/growWithText';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { Avatar } from './Avatar';

/** Lists lay their rows out by it. */
export const ROW_HEIGHT = growWithText(54);

type Props = {
  name: string;
  username: string;
  /** Stands below the name in place of the user name, as for several people. */
  subtitle?: string;
  onPress: () => void;
  onLongPress?: () => void;
  /** Where people are chosen: whether this one is. */
  isChosen?: boolean;
  /** Whether a mark shows it; among the chosen ones alone it needs none. */
  isMarked?: boolean;
  testID: string;
  style?: StyleProp<ViewStyle>;
};

export function UserItem({
  name,
  username,
  subtitle = `@${username}`,
  onPress,
  onLongPress,
  isChosen,
  isMarked = isChosen,
  testID,
  style,
}: Props) {
  const colors = useColors();
  return (
    <Touchable
      onPress={onPress}
      onLongPress={onLongPress}
      choice={isChosen === undefined ? undefined : { role: 'checkbox', checked: isChosen }}
      android_ripple={{ color: colors.bannerBackground }}
      pressedStyle={{ backgroundColor: colors.bannerBackground }}
      testID={testID}
    >
      <View style={[styles.row, style]}>
        <Avatar text={username} size={30} style={styles.avatar} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.name, { color: colors.titleText }]}>
            {name}
          </Text>
          <Text
            numberOfLines={1}
            style={[sharedStyles.textRegular, styles.username, { color: colors.auxiliaryText }]}
          >
            {subtitle}
          </Text>
        </View>
        {isMarked && <CustomIcon name="check" size={22} color={colors.actionTintColor} style={styles.icon} />}
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center' },
  avatar: { marginHorizontal: 15 },
  texts: { flex: 1, justifyContent: 'center', marginEnd: 15 },
  name: { fontSize: 17 },
  username: { fontSize: 14 },
  icon: { marginHorizontal: 15 },
});
