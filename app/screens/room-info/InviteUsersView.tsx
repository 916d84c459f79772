import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function InviteUsersView() {
  return <ThemedSafeAreaView />;
}
