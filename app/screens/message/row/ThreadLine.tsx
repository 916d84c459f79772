import { StyleSheet, Text, View } from 'react-native';

import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

import { plainPreview } from '../plainPreview';
import type { RowFacts } from './types';
import { useThreadTitle } from './useThreadTitle';

/** The thread that a reply belongs to. A press on the row opens it. */
export function ThreadLine({ facts: { message } }: { facts: RowFacts }) {
  const { actionTintColor, auxiliaryText } = useColors();
  const title = useThreadTitle(message);
  return (
    <View style={styles.line} testID={`message-thread-replied-on-${title}`}>
      <CustomIcon name="threads" size={18} color={actionTintColor} />
      <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.title, { color: actionTintColor }]}>
        {plainPreview(title)}
      </Text>
      <CustomIcon name="chevron-right" size={18} color={auxiliaryText} />
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 28,
    paddingEnd: 10,
    paddingVertical: 4,
  },
  title: { flexShrink: 1, fontSize: 14 },
});
