/*
 * Builds the navigation options for the header of a room or thread. roomHeaderOptions hands the
 * route's parameters to small components for the title, the picture and the buttons, and these
 * look up the room themselves through useRoom. It prefers the database row and falls back on the
 * parameters, so the header can be drawn before anything is read.
 */
import { Q } from '@nozbe/watermelondb';
import type { StackNavigationOptions } from '@react-navigation/stack';
import { StyleSheet } from 'react-native';

import { useQuery } from '@/database';
import i18n from '@/i18n';
import { getRoomAvatar, getRoomTitle, getUidDirectMessage, isGroupChat } from '@/lib/rooms';
import type { ScreenProps } from '@/navigation/types';
import type { KnownRoom } from '@/screens/room-info/types';
import { Avatar } from '@/screens/shared/Avatar';
import { useAskedPresence } from '@/screens/shared/useAskedPresence';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import type { RoomParams } from '@/sync/rooms/goRoom';
import * as HeaderButton from '@/ui/HeaderButton';

import { openRoomActions } from '../openRoomActions';
import { FollowButton } from './FollowButton';
import { RoomBackButton } from './RoomBackButton';
import { RoomHeader } from './RoomHeader';
import { SearchButton } from './SearchButton';
import { TeamButton } from './TeamButton';
import { ThreadsButton } from './ThreadsButton';

/**
 * These are column names, such as team_id, not the properties read from a row, such as teamId. A
 * watched query tells of changed values only for the columns it is given, so a further field shown
 * in the header needs its column here.
 */
const COLUMNS = [
  't',
  'name',
  'fname',
  'topic',
  'team_id',
  'team_main',
  'visitor',
  'uids',
  'usernames',
  'tunread',
  'tunread_user',
  'tunread_group',
];

/** The room as it is stored; until it is read, or where it is not, as whoever opened the screen knew it. */
function useRoom({ rid, tmid, t, name, prid, room, described }: RoomParams) {
  const { rows } = useQuery(
    rid ? getContext()?.database.get('subscriptions').query(Q.where('id', rid)) : undefined,
    { columns: COLUMNS },
  );
  // The id is unique, so the first row is the only one. In known, later spreads win: with t 'c' in
  // the parameters and t 'p' in described, the type is 'p'. The rid comes last, so nothing
  // overrides it.
  const stored = rows?.[0];
  // A thread's screen has the thread's own type and name.
  const known = { ...(!tmid && { t, name, prid }), ...room, ...described, rid } as KnownRoom;
  // The row replaces known as a whole, the two are not merged. Returning stored as well lets
  // callers use fields such as visitor and teamId only when they come from the database.
  return { room: stored ?? known, stored };
}

function Title({ params }: { params: RoomParams }) {
  const { tmid, name = '' } = params;
  const { room, stored } = useRoom(params);
  const settings = useAppSelector((state) => state.settings);
  const { id, username } = useAppSelector(getUserSelector);

  // Only type 'd' has a partner: the id from the route goes first, otherwise it is found from the
  // room and the user's own id. Elsewhere it is undefined, and the hook below still runs, as hooks
  // must on every render.
  const partner = room.t === 'd' ? (params.roomUserId ?? getUidDirectMessage(room, id)) : undefined;
  useAskedPresence(partner);

  // A thread called 'Plan' in the room 'general' gets the title 'Plan' and the parentTitle
  // 'general'. Outside a thread the title is roomTitle itself, which falls back on the route's
  // name when empty.
  const roomTitle = getRoomTitle(room, settings, username) || name;
  const title = tmid ? name : roomTitle;
  return (
    <RoomHeader
      title={title}
      subtitle={room.topic}
      type={room.t}
      prid={room.prid}
      tmid={tmid}
      teamMain={room.teamMain}
      parentTitle={tmid && roomTitle}
      roomUserId={partner}
      visitor={stored?.visitor}
      isGroupChat={isGroupChat(room)}
      onPress={() => openRoomActions(room)}
      testID={`room-view-title-${title}`}
    />
  );
}

function RoomPicture({ params }: { params: RoomParams }) {
  const { room } = useRoom(params);
  return (
    <Avatar
      text={getRoomAvatar(room)}
      type={room.t}
      rid={room.rid}
      size={30}
      borderRadius={10}
      style={styles.picture}
      label={i18n.t('Actions')}
      onPress={() => openRoomActions(room)}
    />
  );
}

function RoomButtons({ params }: { params: RoomParams }) {
  const { room, stored } = useRoom(params);
  const hasThreads = useAppSelector(({ settings }) => Boolean(settings.Threads_enabled));
  // This return has to stay below the hooks. Without an id the search would have no room to look
  // in, and type 'l' gets no buttons at all.
  if (!room.rid || room.t === 'l') return null;
  return (
    <HeaderButton.Container>
      {stored?.teamId ? <TeamButton teamId={stored.teamId} /> : null}
      {hasThreads ? <ThreadsButton room={room} /> : null}
      <SearchButton rid={room.rid} />
    </HeaderButton.Container>
  );
}

/** The header of a room or thread. Its parts follow what is stored by themselves. */
export function roomHeaderOptions({ navigation, route }: ScreenProps<'RoomView'>): StackNavigationOptions {
  const params = route.params ?? {};
  const { rid, name, tmid, room } = params;

  return {
    title: name,
    // Beside the rooms list the screen stands empty until a room is chosen.
    headerShown: Boolean(rid || room),
    headerTitleAlign: 'left',
    headerTitleContainerStyle: styles.title,
    headerRightContainerStyle: styles.end,
    headerLeft: ({ canGoBack, ...props }) =>
      canGoBack ? (
        <RoomBackButton {...props} rid={rid} onPress={navigation.goBack} />
      ) : (
        <RoomPicture params={params} />
      ),
    // The key makes React start the title afresh for another room or thread, so no state of the
    // former one is carried over.
    headerTitle: () => <Title key={`${rid} ${tmid}`} params={params} />,
    headerRight: () =>
      tmid ? <FollowButton key={tmid} rid={rid} tmid={tmid} /> : <RoomButtons key={rid} params={params} />,
  };
}

const styles = StyleSheet.create({
  // The title takes all that the buttons leave.
  title: { flexGrow: 1, flexShrink: 1, flexBasis: 0, maxWidth: '100%' },
  end: { flexGrow: 0, flexBasis: 'auto' },
  picture: { marginHorizontal: 16 },
});
