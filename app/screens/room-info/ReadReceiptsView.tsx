import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function ReadReceiptsView() {
  return <ThemedSafeAreaView />;
}
