/*
 * Shows a header button that opens a menu right below itself. A press measures the button in the
 * window, and the corner worked out from that both places the menu and keeps it open, until
 * closing clears it. The entries lead to other screens or start a channel or a team.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { layoutDirection } from '@/platform/layoutDirection';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import { CustomIcon } from '@/ui/CustomIcon';
import { DropDownMenu, type MenuEntry } from '@/ui/DropDownMenu';
import * as HeaderButton from '@/ui/HeaderButton';

import { startChannel } from '../create/startChannel';

const { navigate } = NavigationService;

/**
 * A function rather than a constant, so the titles are translated when the menu is drawn and not
 * once at import.
 */
const makeEntries = (): MenuEntry[] => [
  { title: i18n.t('Add_contact'), icon: 'user-add', onPress: () => navigate('AddContactView') },
  { title: i18n.t('Create_Team'), icon: 'teams', onPress: () => startChannel({ isTeam: true }) },
  { title: i18n.t('Create_Channel'), icon: 'channel-public', onPress: () => startChannel() },
  { title: i18n.t('New_Message'), icon: 'message', onPress: () => navigate('NewMessageView') },
];

/** Between the button and its menu, and between the menu and the side of the list. */
const GAP = { top: 6, side: 15 };

/** The "+" of the rooms list: whom to add, and what to start. */
export function CreateMenu() {
  const { headerTintColor } = useColors();
  const { width: windowWidth } = useDimensions();
  const button = useRef<View>(null);
  const [corner, setCorner] = useState<{ top: number; end: number }>();

  const open = () => {
    logEvent(events.RL_GO_NEW_MSG);
    // The menu appears only once the measurement arrives. In a window 400 wide, a button at x 340,
    // y 50, sized 40 by 40, gives top 96 and end 35. From right to left the end is the left side,
    // so x itself counts and end is 355.
    button.current?.measureInWindow((x, y, width, height) =>
      setCorner({
        top: y + height + GAP.top,
        end: (layoutDirection.isRTL() ? x : windowWidth - x - width) + GAP.side,
      }),
    );
  };

  return (
    <View ref={button} collapsable={false}>
      <HeaderButton.Item
        createIcon={() => <CustomIcon name="add-circle" size={24} color={headerTintColor} />}
        accessibilityLabel={i18n.t('Create_New')}
        onPress={open}
        testID="rooms-list-view-create-channel"
      />
      {corner && <DropDownMenu {...corner} entries={makeEntries()} onClose={() => setCorner(undefined)} />}
    </View>
  );
}
