/*
 * Shows the user's contacts under four tabs and gives a press on a row two uses: it opens the room
 * or, while the user chooses, adds the row to a list that goes on to the sending screen. The state
 * `chosen` decides which: undefined means that presses open, an array, even an empty one, means
 * that they choose. SelectionBar switches between the two, and each ContactList reports presses
 * back to `press`, whose answer tells it whether to load again.
 */
import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { useHeldLayout } from '@/lib/heldLayout';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { NearbyPeople } from '@/screens/nearby/NearbyPeople';
import { TopTabs } from '@/screens/shared/TopTabs';
import { useDrawerButton } from '@/screens/shared/useDrawerButton';
import { getContext, isCurrent } from '@/sync/context';
import type { GroupSendRoom } from '@/sync/groupSend/groupSend';
import { goRoom } from '@/sync/rooms/goRoom';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { ContactList } from './ContactList';
import { findRoom, isOpenToUser } from './contactRoom';
import type { Contact } from './loadContacts';
import { SelectionBar } from './SelectionBar';

/**
 * The position counts: TopTabs reports an index that selectTab looks up here, and `as const` keeps
 * the kinds literal so that Kind can be derived from them.
 */
const TABS = [
  { kind: 'users', label: '个人', icon: 'user' },
  { kind: 'teams', label: '我的群', icon: 'teams' },
  { kind: 'channels', label: '项目组', icon: 'channel-public' },
  { kind: 'nearest', label: '附近的人', icon: 'pin-map' },
] as const;
type Kind = (typeof TABS)[number]['kind'];

const openSettings = () => NavigationService.navigate('SettingsView');

/** How the screen that writes to many calls what was chosen. */
const TARGETS = { users: 'd', teams: 'teams', channels: 'channels' } as const;

/** Whom the user talks to, with whom the user works, and who is around. */
export function ContactsView({ navigation }: ScreenProps<'ContactsView'>) {
  const { backgroundColor } = useColors();
  const [kind, setKind] = useState<Kind>('users');
  // Tabs are mounted when first visited and then stay mounted, merely hidden, so coming back keeps
  // their state while unvisited ones load nothing.
  const [opened, setOpened] = useState<Kind[]>([kind]);
  /** In the order of choosing; none while a press opens. */
  const [chosen, setChosen] = useState<GroupSendRoom[]>();
  useHeldLayout(Boolean(chosen?.length));

  useDrawerButton(navigation, 'rooms-list-view-sidebar', openSettings);
  useLayoutEffect(() => {
    navigation.setOptions({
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
  }, [navigation]);

  const selectTab = (index: number) => {
    const next = TABS[index]!.kind;
    // A choice belongs to one tab, so changing tabs ends it.
    setChosen(undefined);
    setKind(next);
    if (!opened.includes(next)) setOpened([...opened, next]);
  };

  // Leaves undefined as it is, so a press that opens never starts a choice. A rid already listed
  // is dropped first and then appended, which keeps it from appearing twice.
  const add = ({ rid, title }: Contact, t: GroupSendRoom['t']) =>
    setChosen((list) => list && [...list.filter((one) => one.rid !== rid), { rid, name: title, t }]);
  const remove = ({ rid }: Contact) => setChosen((list) => list?.filter((one) => one.rid !== rid));

  /** Answers whether the contact was as listed. */
  const press = async (contact: Contact, t: GroupSendRoom['t']): Promise<boolean> => {
    const context = getContext();
    if (!context) return true;
    // Asked again after each wait, because the user may have left the screen meanwhile or the
    // context may no longer be the current one.
    const isWanted = () => isCurrent(context) && navigation.isFocused();
    if (chosen?.some(({ rid }) => rid === contact.rid)) {
      remove(contact);
      return true;
    }
    // Chosen at once, since the user may go on to write before it is known whether the room is open.
    add(contact, t);
    try {
      // A group says so itself once it is open.
      const isOpen = (!chosen && t !== 'd') || (await isOpenToUser(context, contact));
      if (!isOpen) remove(contact);
      if (!isWanted()) return true;
      if (!isOpen) {
        showErrorAlert('该房间只读或被屏蔽', '错误提示');
        return true;
      }
      // This is the choice as it stood at the press, so a row ticked then does not open even if
      // choosing has ended since.
      if (chosen) return true;
      const item = await findRoom(context, contact);
      if (isWanted()) await goRoom({ item, backKey: 'ContactsView' });
      return true;
    } catch (error) {
      // Takes back the tick set above; the false answer then makes ContactList load again, for
      // instance when a group is gone and its summary cannot be fetched.
      remove(contact);
      if (isWanted()) showFailure(error);
      return false;
    }
  };

  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="directory-view">
      <ThemedStatusBar />
      <TopTabs tabs={TABS} selected={TABS.findIndex((tab) => tab.kind === kind)} onSelect={selectTab} />
      {kind !== 'nearest' && (
        <SelectionBar
          isChoosing={chosen !== undefined}
          onToggle={() => setChosen(chosen ? undefined : [])}
          onSend={
            chosen?.length
              ? () => NavigationService.navigate('SendMessageQueueView', { rooms: chosen })
              : undefined
          }
        />
      )}
      {opened.map((one) => (
        <View key={one} style={one === kind ? styles.list : styles.hidden}>
          {one === 'nearest' ? (
            <NearbyPeople isShown={one === kind} />
          ) : (
            <ContactList
              kind={one}
              isShown={one === kind}
              onPress={(contact) => press(contact, TARGETS[one])}
              chosen={one === kind ? chosen : undefined}
            />
          )}
        </View>
      ))}
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 }, hidden: { display: 'none' } });
