/*
 * Draws one option of the sheet as a row with an icon, a title and, where the option has one, a
 * box. A press closes the sheet and runs the option's action.
 */
import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';

import { CustomIcon } from '../CustomIcon';
import { sharedStyles } from '../sharedStyles';
import { Touchable } from '../Touchable';
import { ITEM_HEIGHT } from './snapPoints';
import type { ActionSheetOption } from './types';

type Props = {
  item: ActionSheetOption;
  /** Starts closing the sheet. */ hide: () => void;
  /** While a finger drags the sheet. */
  disabled: boolean;
};

export function ActionSheetItem({
  item: { title, icon, danger, onPress, box, testID },
  hide,
  disabled,
}: Props) {
  const colors = useColors();
  // One colour for icon and title, so a dangerous option stands out as a whole.
  const color = danger ? colors.dangerColor : colors.bodyText;
  return (
    <Touchable
      accessibilityRole="menuitem"
      accessibilityLabel={title}
      choice={box && { role: 'checkbox', checked: box.isTicked }}
      disabled={disabled}
      onPress={() => {
        // Hiding comes first because the action may show a further sheet. In the reverse order the
        // hiding would mark that new sheet as closing.
        hide();
        onPress();
      }}
      pressedStyle={{ backgroundColor: colors.bannerBackground }}
      style={[styles.row, sharedStyles.separatorTop, { borderTopColor: colors.separatorColor }]}
      testID={testID}
    >
      <CustomIcon name={icon} size={20} color={color} />
      <Text numberOfLines={2} style={[sharedStyles.textRegular, styles.title, { color }]}>
        {title}
      </Text>
      {box && (
        <CustomIcon
          name={box.isTicked ? 'checkbox-checked' : 'checkbox-unchecked'}
          size={20}
          color={box.isTicked ? colors.tintActive : colors.auxiliaryTintColor}
          testID={`${box.testID}-${box.isTicked ? 'checked' : 'unchecked'}`}
        />
      )}
    </Touchable>
  );
}

/**
 * The height is a minimum: a title on two lines needs 2 × 21 and 2 × 6 of padding, 54 points
 * instead of 48, which is why the sheet measures its rows.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: ITEM_HEIGHT,
    paddingVertical: 6,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    gap: 16,
    outlineOffset: -3,
  },
  title: { flex: 1, fontSize: 16, lineHeight: 21 },
});
