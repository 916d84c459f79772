import { StyleSheet, View } from 'react-native';

import { useColors } from '@/theme';

type Props = { isSelected: boolean; size?: number; testID?: string };

/** The mark of a choice among several; the row that it stands in is what is pressed. */
export function RadioButton({ isSelected, size = 20, testID }: Props) {
  const { actionTintColor, auxiliaryText } = useColors();
  const borderColor = isSelected ? actionTintColor : auxiliaryText;
  return (
    <View
      style={[styles.ring, { width: size, height: size, borderRadius: size / 2, borderColor }]}
      testID={testID}
    >
      {isSelected ? (
        <View
          style={{
            width: size / 2,
            height: size / 2,
            borderRadius: size / 4,
            // Unlike a background it also shows where the system sets the colours.
            borderWidth: Math.ceil(size / 4),
            borderColor: actionTintColor,
          }}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  ring: { borderWidth: 1.5, alignItems: 'center', justifyContent: 'center' },
});
