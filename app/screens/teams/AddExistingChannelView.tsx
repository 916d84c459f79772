import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function AddExistingChannelView() {
  return <ThemedSafeAreaView />;
}
