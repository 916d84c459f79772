import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { NearbyPeople } from '@/screens/nearby/NearbyPeople';
import { TopTabs } from '@/screens/shared/TopTabs';
import { useAppSelector } from '@/store';
import { getContext, isCurrent } from '@/sync/context';
import { goRoom } from '@/sync/rooms/goRoom';
import * as HeaderButton from '@/ui/HeaderButton';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { ContactList } from './ContactList';
import { findContactRoom } from './findContactRoom';
import type { Contact } from './loadContacts';

const TABS = [
  { kind: 'users', label: '个人', icon: 'user' },
  { kind: 'teams', label: '我的群', icon: 'teams' },
  { kind: 'channels', label: '项目组', icon: 'channel-public' },
  { kind: 'nearest', label: '附近的人', icon: 'pin-map' },
] as const;

/** Whom the user talks to, and with whom the user works. */
export function ContactsView({ navigation }: ScreenProps<'ContactsView'>) {
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);
  const [selected, setSelected] = useState(0);
  const [opened, setOpened] = useState([0]);

  useLayoutEffect(() => {
    // The stack stands in the drawer, whose actions its own type doesn't list.
    const drawer = navigation as unknown as { toggleDrawer(): void };
    navigation.setOptions({
      headerLeft: () => (
        <HeaderButton.Drawer
          navigation={drawer}
          onPress={() =>
            isMasterDetail ? NavigationService.navigate('SettingsView') : drawer.toggleDrawer()
          }
          testID="rooms-list-view-sidebar"
        />
      ),
      headerRight: () => (
        <HeaderButton.Container>
          <HeaderButton.Item
            iconName="user-add"
            accessibilityLabel={i18n.t('Add_contact')}
            onPress={() => NavigationService.navigate('DirectoryView')}
            testID="rooms-list-view-create-channel"
          />
        </HeaderButton.Container>
      ),
    });
  }, [navigation, isMasterDetail]);

  const selectTab = (index: number) => {
    setSelected(index);
    if (!opened.includes(index)) setOpened([...opened, index]);
  };

  const press = async (contact: Contact) => {
    const context = getContext();
    if (!context) return;
    try {
      const item = await findContactRoom(context, contact);
      if (!isCurrent(context) || !navigation.isFocused()) return;
      if (item) void goRoom({ item, backKey: 'ContactsView' });
      else showErrorAlert('该房间只读或被屏蔽', '错误提示');
    } catch (error) {
      showFailure(error);
    }
  };

  return (
    <ThemedSafeAreaView testID="directory-view">
      <ThemedStatusBar />
      <TopTabs tabs={TABS} selected={selected} onSelect={selectTab} />
      {TABS.map(({ kind }, index) =>
        opened.includes(index) ? (
          <View key={kind} style={index === selected ? styles.list : styles.hidden}>
            {kind === 'nearest' ? (
              <NearbyPeople isShown={index === selected} />
            ) : (
              <ContactList kind={kind} onPress={press} />
            )}
          </View>
        ) : null,
      )}
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 }, hidden: { display: 'none' } });
