import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function SelectListView() {
  return <ThemedSafeAreaView />;
}
