import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function RoomInfoEditView() {
  return <ThemedSafeAreaView />;
}
