import { memo } from 'react';
import { ScrollView, type ScrollViewProps, StyleSheet } from 'react-native';

import { scrollPersistTaps } from '../scrollPersistTaps';

export const ListContainer = memo(function ListContainer(props: ScrollViewProps) {
  return (
    <ScrollView
      contentContainerStyle={styles.content}
      // Keeps iOS from drawing the indicator in the middle of the screen.
      scrollIndicatorInsets={{ right: 1 }}
      {...scrollPersistTaps}
      {...props}
    />
  );
});

const styles = StyleSheet.create({ content: { paddingVertical: 16 } });
