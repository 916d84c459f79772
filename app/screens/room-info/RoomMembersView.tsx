import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function RoomMembersView() {
  return <ThemedSafeAreaView />;
}
