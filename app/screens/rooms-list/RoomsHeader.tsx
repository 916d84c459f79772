import { DrawerActions } from '@react-navigation/native';
import type { StackNavigationOptions } from '@react-navigation/stack';

import i18n from '@/i18n';
import { NavigationService } from '@/navigation/NavigationService';
import { useAppSelector } from '@/store';
import * as HeaderButton from '@/ui/HeaderButton';

import { CreateMenu } from './CreateMenu';
import { endSearch, startSearch } from './roomSearch';
import { RoomsListHeader } from './RoomsListHeader';

const { navigationRef, navigate } = NavigationService;
const toggleDrawer = () => navigationRef.dispatch(DrawerActions.toggleDrawer());
/** In the sheet of a wide window. */
export const openSettings = () => navigate('ModalStackNavigator', { screen: 'SettingsView' });

function StartButton() {
  const isSearching = useAppSelector((state) => state.rooms.showSearchHeader);
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  if (isSearching) {
    return (
      <HeaderButton.Container left>
        <HeaderButton.Item iconName="close" accessibilityLabel={i18n.t('Cancel')} onPress={endSearch} />
      </HeaderButton.Container>
    );
  }
  return (
    <HeaderButton.Drawer
      navigation={{ toggleDrawer }}
      {...(isMasterDetail && { onPress: openSettings, accessibilityLabel: i18n.t('Settings') })}
      testID="rooms-list-view-sidebar"
    />
  );
}

function EndButtons() {
  const isSearching = useAppSelector((state) => state.rooms.showSearchHeader);
  if (isSearching) return null;
  return (
    <HeaderButton.Container>
      <HeaderButton.Item
        iconName="search"
        accessibilityLabel={i18n.t('Search')}
        onPress={startSearch}
        testID="rooms-list-view-search"
      />
      <CreateMenu />
    </HeaderButton.Container>
  );
}

/** They follow the store by themselves. */
export const headerParts = {
  headerLeft: () => <StartButton />,
  headerTitle: () => <RoomsListHeader />,
  headerRight: () => <EndButtons />,
};

export const headerOptions: StackNavigationOptions = {
  ...headerParts,
  headerTitleAlign: 'left',
  // The title takes what the buttons leave, so that the search field can fill it.
  headerTitleContainerStyle: { flexGrow: 1, flexShrink: 1, maxWidth: '100%' },
  headerRightContainerStyle: { flexGrow: 0, flexBasis: 'auto' },
};
