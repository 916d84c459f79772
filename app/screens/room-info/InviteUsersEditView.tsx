import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function InviteUsersEditView() {
  return <ThemedSafeAreaView />;
}
