/*
 * Shows two rows that lead to the two ways of putting a channel into a team. One hands the teamId
 * from the route to startChannel, the other passes it on to AddExistingChannelView. Nothing is
 * loaded or changed here, so the screen needs no state and no context.
 */
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { startChannel } from '@/screens/create/startChannel';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

const { navigate } = NavigationService;

/** A new channel for the team, or some that are there already. */
export function AddChannelTeamView({ route }: ScreenProps<'AddChannelTeamView'>) {
  // Both rows need this id, because the screens they lead to learn from it which team is meant.
  const { teamId } = route.params;
  return (
    <ThemedSafeAreaView testID="add-channel-team-view">
      <ThemedStatusBar />
      <List.Container>
        <List.Separator />
        <List.Item
          title="Create_New"
          onPress={() => startChannel({ teamId })}
          left={() => <List.Icon name="team" />}
          showActionIndicator
          testID="add-channel-team-view-create-channel"
        />
        <List.Separator />
        <List.Item
          title="Add_Existing"
          onPress={() => navigate('AddExistingChannelView', { teamId })}
          left={() => <List.Icon name="channel-public" />}
          showActionIndicator
          testID="add-channel-team-view-add-existing"
        />
        <List.Separator />
      </List.Container>
    </ThemedSafeAreaView>
  );
}
