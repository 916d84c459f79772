import type { ReactElement } from 'react';
import { Image, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';

import { useColors } from '@/theme';
import { growWithText } from '@/ui/growWithText';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { Avatar } from './Avatar';
import { checkBoxImage } from './checkBoxImage';
import { RoomTypeGlyph } from './RoomTypeGlyph';

/** Lists lay their rows out by it. */
export const ROW_HEIGHT = growWithText(60);

type Props = {
  title: string;
  description?: string;
  /** Names the picture: a room's name or a user's. */
  avatar?: string;
  type?: string;
  rid?: string;
  rightLabel?: string;
  teamMain?: boolean;
  /** Stands before the title in place of the mark of the `type`. */
  glyph?: ReactElement;
  /** Shows a box, ticked or not, while the screen lets its user choose. */
  isSelected?: boolean;
  onPress: () => void;
  testID: string;
  style?: StyleProp<ViewStyle>;
};

/** A room, team or person in a list to look things up in. */
export function DirectoryItem({
  title,
  description,
  avatar,
  type,
  rid,
  rightLabel,
  teamMain,
  // Whether a person is there is not known here.
  glyph = type === 'd' ? undefined : <RoomTypeGlyph type={type} teamMain={teamMain} />,
  isSelected,
  onPress,
  testID,
  style,
}: Props) {
  const colors = useColors();
  const isChoosing = isSelected !== undefined;
  const small = [sharedStyles.textRegular, styles.small, { color: colors.auxiliaryText }];
  return (
    <Touchable
      onPress={onPress}
      choice={isChoosing ? { role: 'checkbox', checked: isSelected } : undefined}
      style={{ backgroundColor: colors.backgroundColor }}
      pressedStyle={{ backgroundColor: colors.bannerBackground }}
      testID={testID}
    >
      <View style={[styles.row, style]}>
        {isChoosing && <Image source={checkBoxImage(isSelected)} style={styles.checkBox} />}
        <Avatar text={avatar} size={40} type={type} rid={rid} style={styles.avatar} />
        <View style={styles.texts}>
          <View style={styles.titleLine}>
            {glyph}
            <Text
              numberOfLines={1}
              style={[sharedStyles.textMedium, styles.title, { color: colors.titleText }]}
            >
              {title}
            </Text>
          </View>
          {description ? (
            <Text numberOfLines={1} style={small}>
              {description}
            </Text>
          ) : null}
        </View>
        {rightLabel ? <Text style={[small, styles.rightLabel]}>{rightLabel}</Text> : null}
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  checkBox: { width: 17, height: 17, marginEnd: 12 },
  avatar: { marginEnd: 12 },
  texts: { flex: 1, justifyContent: 'center' },
  titleLine: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, fontSize: 17 },
  small: { fontSize: 12 },
  rightLabel: { paddingStart: 10 },
});
