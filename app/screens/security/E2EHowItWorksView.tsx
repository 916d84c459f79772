/*
 * Sets four translated paragraphs below each other. Each goes through Explanation, which doubles
 * the asterisks of the translation before Markdown draws it.
 */
import { StyleSheet, View } from 'react-native';

import { FormScreenContainer } from '@/ui/FormScreenContainer';

import { Explanation } from './Explanation';

/** Explains end-to-end encryption. */
export const E2EHowItWorksView = () => (
  <FormScreenContainer testID="e2e-how-it-works-view">
    <View style={styles.text}>
      <Explanation text="E2E_How_It_Works_info1" />
      <Explanation text="E2E_How_It_Works_info2" />
      <Explanation text="E2E_How_It_Works_info3" />
      <Explanation text="E2E_How_It_Works_info4" />
    </View>
  </FormScreenContainer>
);

/**
 * The gap stands between the paragraphs, not before the first or after the last.
 */
const styles = StyleSheet.create({ text: { gap: 16 } });
