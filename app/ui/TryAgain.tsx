import { StyleSheet, Text } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import { CustomIcon } from './CustomIcon';
import { sharedStyles } from './sharedStyles';
import { Touchable, type TouchableProps } from './Touchable';

/** Stands where something could not be loaded, and loads it again. */
export function TryAgain(props: Pick<TouchableProps, 'onPress' | 'onLongPress' | 'testID'>) {
  const { auxiliaryText, dangerColor } = useColors();
  return (
    <Touchable {...props} style={styles.container}>
      <CustomIcon name="warning" size={40} color={dangerColor} />
      <Text style={[sharedStyles.textMedium, styles.hint, { color: auxiliaryText }]}>
        {i18n.t('Try_again')}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
  hint: { fontSize: 16, lineHeight: 24 },
});
