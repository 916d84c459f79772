import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

/** The way back to the newest message. */
export function ScrollToEndButton({ onPress }: { onPress: () => void }) {
  const { auxiliaryTintColor, messageboxBackground, borderColor } = useColors();
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={i18n.t('Load_Newer')}
      style={[styles.button, { backgroundColor: messageboxBackground, borderColor }]}
      testID="nav-jump-to-bottom"
    >
      <CustomIcon name="chevron-down" size={28} color={auxiliaryTintColor} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    end: 15,
    bottom: 16,
    width: 44,
    height: 44,
    borderRadius: 22,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
