import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function NotificationPrefView() {
  return <ThemedSafeAreaView />;
}
