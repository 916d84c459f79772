import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function TeamChannelsView() {
  return <ThemedSafeAreaView />;
}
