import { ScrollView } from 'react-native';

import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/** Keeps the place of a report centre within the app; reports are made on a page of the web application. */
export const ReportView = () => (
  <ThemedSafeAreaView testID="invite_friend-view">
    <ThemedStatusBar />
    <ScrollView testID="invite_friend-view-list" />
  </ThemedSafeAreaView>
);
