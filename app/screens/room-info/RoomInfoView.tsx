import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function RoomInfoView() {
  return <ThemedSafeAreaView />;
}
