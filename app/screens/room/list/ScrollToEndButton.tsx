import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { Touchable } from '@/ui/Touchable';

const BOTTOM = device.hasNotch ? 100 : 60;

type Props = { isInThread: boolean; onPress: () => void };

/** The way back to the newest message. */
export function ScrollToEndButton({ isInThread, onPress }: Props) {
  const { auxiliaryTintColor, backgroundColor, borderColor } = useColors();
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={i18n.t('Load_Newer')}
      style={[styles.button, { backgroundColor, borderColor, bottom: isInThread ? BOTTOM + 40 : BOTTOM }]}
      testID="nav-jump-to-bottom"
    >
      <CustomIcon name="chevron-down" size={36} color={auxiliaryTintColor} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    end: 15,
    width: 50,
    height: 50,
    borderRadius: 25,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
