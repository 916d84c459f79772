import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function SelectedUsersView() {
  return <ThemedSafeAreaView />;
}
