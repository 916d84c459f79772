import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import * as HeaderButton from '@/ui/HeaderButton';

/** Leads to the rooms of the team that the room belongs to. */
export function TeamButton({ teamId }: { teamId: string }) {
  return (
    <HeaderButton.Item
      iconName="channel-public"
      accessibilityLabel={i18n.t('Channels')}
      onPress={() => {
        logEvent(events.ROOM_GO_TEAM_CHANNELS);
        NavigationService.navigate('TeamChannelsView', { teamId });
      }}
      testID="room-view-header-team-channels"
    />
  );
}
