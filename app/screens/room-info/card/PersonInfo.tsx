import { Q } from '@nozbe/watermelondb';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { shallowEqual } from 'react-redux';

import type { ServerRoom, ServerUser } from '@/client/operations/types';
import { useQuery, type UserRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { getUidDirectMessage } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { Failure } from '@/platform/failure';
import { DirectoryItem, ROW_HEIGHT } from '@/screens/shared/DirectoryItem';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { getRoomSummary } from '@/sync/rooms/lookups';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';

import { useStoredRoom } from '../storedRoom';
import { InfoCard } from './InfoCard';
import { isClosed, NO_ACCESS } from './noAccess';
import { useOpening } from './useOpening';

const COLUMNS = ['name', 'fname', 'uids', 'usernames'];

const readText = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Someone's card, with the project groups that they have made. */
export function PersonInfo({ navigation, route }: ScreenProps<'RoomInfoView'>) {
  const { rid, room: given, member } = route.params;
  const { room: stored } = useStoredRoom(rid, COLUMNS);
  const { uids, usernames } = stored ?? given ?? {};
  const { id: ownId, token = '' } = useAppSelector(getUserSelector, shallowEqual);
  const userId = member?._id ?? getUidDirectMessage({ rid, t: 'd', uids, usernames }, ownId);
  const conversation = useOpening(navigation);
  const group = useOpening(navigation);

  const asked = useAnswer(member?._id ? undefined : userId, ({ client }) => client.getUserInfo(userId!));
  const groups = useAnswer(userId, ({ client }) => client.getUserProjectGroups(userId!, token, ownId ?? ''));
  const met = useQuery(
    userId ? getContext()?.database.get<UserRecord>('users').query(Q.where('id', userId)) : undefined,
  ).rows?.[0];
  const known: Partial<ServerUser> | undefined = member?._id ? member : asked.answer?.user;
  const { username = met?.username, name = met?.name ?? undefined, customFields } = known ?? {};

  const startConversation = () =>
    conversation.openRoom(
      async ({ client }) => {
        if (stored) return stored;
        const { room } = await client.createDirectMessage(username!);
        return { rid: room.rid, t: 'd', name: username, fname: name };
      },
      (error) => {
        if (isCancelled(error)) return;
        if (error instanceof Failure) return showFailure(error);
        const message = i18n.t('error-action-not-allowed', { action: i18n.t('Create_Direct_Messages') });
        AppEventEmitter.emit('Toast', { message });
      },
    );

  const openGroup = ({ _id }: ServerRoom) =>
    group.openRoom(
      (context) => getRoomSummary(context, _id),
      (error) => (isClosed(error) ? showErrorAlert(NO_ACCESS, i18n.t('Oops')) : showFailure(error)),
    );

  const retry = () => [asked, groups].forEach(({ error, retry }) => error !== undefined && retry());
  const isKnown = Boolean(known && groups.answer);
  return (
    <FlatList
      data={isKnown ? groups.answer : []}
      keyExtractor={({ _id }) => _id}
      getItemLayout={(_, index) => ({ length: ROW_HEIGHT, offset: ROW_HEIGHT * index, index })}
      ItemSeparatorComponent={List.Separator}
      ListHeaderComponent={
        <>
          <InfoCard
            avatar={{ text: username ?? stored?.name, type: 'd' }}
            userId={userId}
            title={name ?? stored?.fname}
            lines={[
              ['Halvora号：', username ?? stored?.name],
              ['公司简称：', readText(customFields?.company)],
              ['职位：', readText(customFields?.title)],
            ]}
            onMessage={stored || username ? startConversation : undefined}
            isOpening={conversation.isOpening}
          />
          {isKnown ? <GroupsHeading /> : null}
        </>
      }
      ListEmptyComponent={
        isKnown ? <NoGroups /> : <FirstLoad failure={asked.failure ?? groups.failure} onRetry={retry} />
      }
      renderItem={({ item }) => <GroupRow group={item} onPress={() => openGroup(item)} />}
    />
  );
}

function GroupsHeading() {
  const { backgroundColor, headerTintColor, controlText } = useColors();
  return (
    <View style={[styles.heading, { backgroundColor }]}>
      <CustomIcon name="channel-public" size={18} color={headerTintColor} />
      <Text style={[sharedStyles.textMedium, { color: controlText }]}>TA的项目组</Text>
    </View>
  );
}

function NoGroups() {
  const { backgroundColor, auxiliaryText } = useColors();
  return (
    <Text style={[sharedStyles.textRegular, styles.empty, { backgroundColor, color: auxiliaryText }]}>
      {i18n.t('No_project_groups')}
    </Text>
  );
}

function GroupRow({ group, onPress }: { group: ServerRoom; onPress: () => void }) {
  const { _id, t, name = '', fname = name, topic, usersCount } = group;
  return (
    <DirectoryItem
      title={fname}
      avatar={name}
      description={topic}
      rightLabel={i18n.t('N_users', { n: usersCount ?? 0 })}
      type={t}
      rid={_id}
      onPress={onPress}
      testID={`directory-view-item-${fname}`.toLowerCase()}
    />
  );
}

const styles = StyleSheet.create({
  heading: {
    minHeight: 45,
    marginTop: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 15,
    borderTopStartRadius: 4,
    borderTopEndRadius: 4,
  },
  empty: { fontSize: 14, textAlign: 'center', padding: 24 },
});
