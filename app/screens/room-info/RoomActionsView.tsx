import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function RoomActionsView() {
  return <ThemedSafeAreaView />;
}
