import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function CreateChannelView() {
  return <ThemedSafeAreaView />;
}
