import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function NewMessageView() {
  return <ThemedSafeAreaView />;
}
