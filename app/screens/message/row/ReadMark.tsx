import { StyleSheet } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';

/** Others have read the message. */
export function ReadMark() {
  const { tintColor } = useColors();
  return <CustomIcon name="check" size={15} color={tintColor} style={styles.mark} />;
}

const styles = StyleSheet.create({ mark: { alignSelf: 'flex-end', lineHeight: 20 } });
