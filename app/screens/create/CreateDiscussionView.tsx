import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function CreateDiscussionView() {
  return <ThemedSafeAreaView />;
}
