import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';

export function AddChannelTeamView() {
  return <ThemedSafeAreaView />;
}
