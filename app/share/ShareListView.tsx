/*
 * Shows the rooms of the share window's server and opens ShareView with the one pressed. The
 * search text from the header goes into useRoomsToShareTo, whose rows fill the list. While no
 * search is on, a header above the rows names the server and leads to SelectServerView when there
 * is a choice. Refused access, an error and missing rows each replace the whole list, in that
 * order.
 */
import { useLayoutEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { ServerRecord, SubscriptionRecord } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { getRoomAvatar, getRoomTitle } from '@/lib/rooms';
import { device } from '@/platform/device';
import { DirectoryItem } from '@/screens/shared/DirectoryItem';
import { RoomTypeGlyph } from '@/screens/shared/RoomTypeGlyph';
import { useHeaderSearch } from '@/screens/shared/useHeaderSearch';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { CloseButton } from './CloseButton';
import type { ShareScreenProps } from './routes';
import { RowList } from './RowList';
import { useShareWindow } from './SharedItems';
import { ShareSearchHeader } from './ShareSearchHeader';
import { ShareServerRow } from './ShareServerRow';
import { useRoomsToShareTo } from './useRoomsToShareTo';
import { useSyncedServers } from './useSyncedServers';

type Props = ShareScreenProps<'ShareListView'>;

/** Where to send what another app has handed over. */
export function ShareListView({ navigation, route }: Props) {
  const { isRefused } = useShareWindow();
  const { backgroundColor, headerTintColor } = useColors();
  const { text, setText, isSearching, start, header } = useHeaderSearch({ navigation, route });
  const server = useAppSelector((state) => state.share.server.server);
  // Called before the early returns below, as hooks must run in the same order on every render.
  const { rows, error } = useRoomsToShareTo(text);

  // A layout effect changes the header before the screen is painted, so the old one does not
  // flash. Options are merged into earlier ones, so the plain header names three keys as undefined
  // to clear whatever a search has set there.
  useLayoutEffect(() => {
    navigation.setOptions(
      isSearching
        ? { ...header, headerTitle: () => <ShareSearchHeader onChangeText={setText} /> }
        : {
            headerTitleAlign: undefined,
            headerTitleContainerStyle: undefined,
            headerRightContainerStyle: undefined,
            headerTitle: i18n.t('Send_to'),
            headerTitleStyle: [sharedStyles.textBold, styles.title, { color: headerTintColor }],
            headerLeft: () => <CloseButton />,
            headerRight: () =>
              device.isIOS || isRefused ? null : (
                <HeaderButton.Container>
                  <HeaderButton.Item
                    iconName="search"
                    accessibilityLabel={i18n.t('Search')}
                    onPress={start}
                    testID="share-list-search"
                  />
                </HeaderButton.Container>
              ),
          },
    );
  }, [navigation, isSearching, header, setText, start, isRefused, headerTintColor]);

  if (isRefused) return <PermissionNeeded />;
  // Checked before the rows, because after a failure they may be missing for good and the loading
  // indicator would not end.
  if (error) return <Notice icon="warning" title={i18n.t('Action_not_done')} />;
  if (!rows) return <LoadingIndicator />;
  // Without rows and without a search, the section titles are still closed by a line. A search
  // that finds nothing gets no line, and no message either while its text is blank.
  const hasFound = rows.length > 0;
  // The list is keyed by server, so another server gets a new list that starts at its top.
  return (
    <ThemedSafeAreaView testID="share-list-view">
      <ThemedStatusBar />
      <RowList
        key={server}
        data={rows}
        keyExtractor={({ rid }) => rid}
        renderItem={({ item }) => <Room room={item} navigation={navigation} />}
        ListHeaderComponent={
          isSearching ? null : <Sections onSelectServer={() => navigation.navigate('SelectServerView')} />
        }
        ListFooterComponent={hasFound || !isSearching ? List.Separator : null}
        ListEmptyComponent={text?.trim() ? <NothingFound /> : null}
        contentContainerStyle={hasFound && { backgroundColor }}
      />
    </ThemedSafeAreaView>
  );
}

function Sections({ onSelectServer }: { onSelectServer: () => void }) {
  const server = useAppSelector((state) => state.share.server.server);
  const servers = useSyncedServers();
  // Draws nothing until the servers are read and one of them is chosen, so no title appears that
  // would have to change a moment later.
  if (!servers || !server) return null;
  // Used when the current server has no record in the list, so that its address can still be shown
  // and pressed. With exactly one server the choice is left out; with none it is shown with this
  // row.
  const unknown: Pick<ServerRecord, 'id' | 'name' | 'iconURL'> = { id: server, name: null, iconURL: null };
  return (
    <>
      {servers.length === 1 ? null : (
        <>
          <SectionTitle title="Select_Server" />
          <ShareServerRow
            item={servers.find(({ id }) => id === server) ?? unknown}
            onPress={onSelectServer}
          />
          <List.Separator />
        </>
      )}
      <SectionTitle title="Chats" />
    </>
  );
}

/**
 * Takes a translation key, not a finished text, and marks the result as a heading for screen
 * readers.
 */
function SectionTitle({ title }: { title: TextKey }) {
  const { auxiliaryBackground, titleText } = useColors();
  return (
    <>
      <View style={[styles.section, { backgroundColor: auxiliaryBackground }]}>
        <Text
          accessibilityRole="header"
          style={[sharedStyles.textRegular, styles.sectionText, { color: titleText }]}
        >
          {i18n.t(title)}
        </Text>
      </View>
      <List.Separator />
    </>
  );
}

function Room({ room, navigation }: { room: SubscriptionRecord } & Pick<Props, 'navigation'>) {
  const settings = useAppSelector((state) => state.settings);
  const username = useAppSelector((state) => getUserSelector(state).username);
  const { rid, t, name, fname, prid, topic, uids, usernames } = room;
  const showsRealNames = Boolean(settings.UI_Use_Real_Name);
  // A discussion shows fname whatever the setting says; other rooms need the real names setting
  // for it. An empty fname falls back to name, and if that is empty too, getRoomTitle makes the
  // title below.
  const title = (prid || showsRealNames) && fname ? fname : name;
  // The name that the title of a direct conversation does not use. With name 'guest7' and fname
  // 'Guest Seven', the setting puts 'Guest Seven' above 'guest7'; without it the two change
  // places. Rooms of type c and p show their topic instead.
  const otherName = t === 'd' && showsRealNames ? name : fname;
  // Affects just the avatar and the glyph: ShareView is given the stored t together with prid.
  const type = prid ? 'discussion' : t;

  // Copies plain fields out of the database record, since route parameters should be serializable.
  // They hold the values of the moment of the press and do not follow later changes to the record.
  const open = () => {
    const { archived, muted, ro, roles, blocked, blocker, encrypted } = room;
    const rights = { archived, muted, ro, roles, blocked, blocker };
    navigation.navigate('ShareView', {
      rid,
      room: { rid, t, name, fname, prid, uids, usernames, encrypted, ...rights },
    });
  };
  return (
    <DirectoryItem
      // A conversation of several may have no name of its own.
      title={title || getRoomTitle(room, settings, username)}
      description={(t === 'c' || t === 'p' ? topic : otherName) ?? undefined}
      avatar={getRoomAvatar(room)}
      type={type}
      // Who is there is not known here.
      glyph={<RoomTypeGlyph type={type} isGroupChat />}
      rid={rid}
      onPress={open}
      testID={`share-extension-item-${name}`}
    />
  );
}

/**
 * Takes the place of the rows only when the search text has more than spaces in it.
 */
function NothingFound() {
  const { auxiliaryBackground, titleText } = useColors();
  return (
    <View style={[styles.nothing, { backgroundColor: auxiliaryBackground }]}>
      <Text style={[sharedStyles.textBold, styles.nothingText, { color: titleText }]}>
        {i18n.t('No_results_found')}
      </Text>
    </View>
  );
}

/**
 * Fills the screen below the header, which keeps its close button but drops the search button in
 * this state.
 */
function PermissionNeeded() {
  return (
    <ThemedSafeAreaView>
      <Notice
        icon="warning"
        title={i18n.t('Read_External_Permission')}
        hint={i18n.t('Read_External_Permission_Message')}
      />
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  title: { fontSize: 20 },
  section: { paddingHorizontal: 15, paddingTop: 16, paddingBottom: 8 },
  sectionText: { fontSize: 17, letterSpacing: 0.27 },
  nothing: { alignItems: 'center', paddingTop: 32 },
  nothingText: { fontSize: 14 },
});
