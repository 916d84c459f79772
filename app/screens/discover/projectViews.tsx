/*
 * Builds three screens that differ only in the sentence they show centred, all made by one
 * factory.
 */
import { StyleSheet, Text } from 'react-native';

import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

/**
 * Has to be called at module level, as below: a call during rendering would give a new component
 * type each time, and React would mount the screen anew.
 */
const saying = (text: string) =>
  function ProjectView() {
    const { bodyText } = useColors();
    return (
      <ThemedSafeAreaView style={styles.screen}>
        <Text style={[sharedStyles.textRegular, { color: bodyText }]}>{text}</Text>
      </ThemedSafeAreaView>
    );
  };

export const ProjectForCapitalView = saying('项目找资金');
export const ProjectForCooperationView = saying('项目找合作');
export const CapitalForProjectView = saying('资金找项目');

const styles = StyleSheet.create({ screen: { alignItems: 'center', justifyContent: 'center' } });
