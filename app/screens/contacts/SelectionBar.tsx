/*
 * Draws two controls whose looks follow entirely from the props, since the bar keeps no state of
 * its own. The left one toggles choosing, and the right one stays disabled until the parent passes
 * onSend, which ContactsView does once at least one room is chosen.
 */
import { Image, StyleSheet, Text, View } from 'react-native';

import { checkBoxImage } from '@/screens/shared/checkBoxImage';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

/**
 * Both props are needed: choosing with an empty list gives isChoosing true and no onSend, so the
 * left control is ticked while the right one stays disabled.
 */
type Props = {
  isChoosing: boolean;
  onToggle: () => void;
  /** Writes to the chosen, as soon as there are some. */
  onSend?: () => void;
};

/** Begins and ends the choice of rooms, and leads on to write to all of them. */
export function SelectionBar({ isChoosing, onToggle, onSend }: Props) {
  const { actionTintColor, titleText, separatorColor } = useColors();
  const toggleColor = isChoosing ? actionTintColor : titleText;
  // Tells by colour what `disabled` enforces below: without onSend the control looks like plain
  // text.
  const sendColor = onSend ? actionTintColor : titleText;
  return (
    <View style={[styles.bar, { borderBottomColor: separatorColor }]}>
      <Touchable
        choice={{ role: 'checkbox', checked: isChoosing }}
        onPress={onToggle}
        style={styles.control}
        testID="contacts-view-select"
      >
        <Image source={checkBoxImage(isChoosing)} style={styles.checkBox} />
        <Text style={[sharedStyles.textRegular, styles.label, { color: toggleColor }]}>
          {isChoosing ? '取消' : '选择'}
        </Text>
      </Touchable>
      <Touchable disabled={!onSend} onPress={onSend} style={styles.control} testID="contacts-view-group-send">
        <CustomIcon name="teams" size={20} color={sendColor} />
        <Text style={[sharedStyles.textRegular, styles.label, { color: sendColor }]}>群发</Text>
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    height: 40,
    flexDirection: 'row',
    justifyContent: 'space-between',
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  control: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 15, outlineOffset: -2 },
  checkBox: { width: 17, height: 17 },
  label: { fontSize: 14 },
});
