import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function DirectoryView() {
  return <ThemedSafeAreaView />;
}
