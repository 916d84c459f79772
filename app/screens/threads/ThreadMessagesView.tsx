import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

/** The threads of one room. */
export function ThreadMessagesView() {
  return <ThemedSafeAreaView testID="thread-messages-view">{null}</ThemedSafeAreaView>;
}
