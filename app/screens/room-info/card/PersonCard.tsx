/*
 * Shows a person's card as the header of a list of their project groups, so that both scroll
 * together. The value of groups steers everything below the card: undefined means still unknown
 * and shows FirstLoad with the failure and the retry, an empty array shows the note that there are
 * none, and null shows neither. Data and presses belong to the parent; nothing is loaded here.
 */
import { FlatList, StyleSheet, Text, View } from 'react-native';

import type { ServerRoom, ServerUser } from '@/client/operations/types';
import i18n from '@/i18n';
import { text } from '@/lib/shapes';
import { DirectoryItem, ROW_HEIGHT } from '@/screens/shared/DirectoryItem';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useColors } from '@/theme';
import { CustomIcon } from '@/ui/CustomIcon';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';

import { InfoCard } from './InfoCard';

/**
 * Partial, because the card is drawn before the person is known; the missing texts just stay
 * empty.
 */
type Props = Pick<Partial<ServerUser>, 'username' | 'customFields'> & {
  userId?: string;
  name?: string | null;
  /** Opens the conversation; nothing while it isn't known. */
  onMessage?: () => void;
  /**
   * Concerns the message button only, not the opening of a group from the list.
   */
  isOpening: boolean;
  /** The project groups that the person has made, once they are known; null where the server doesn't tell. */
  groups?: ServerRoom[] | null;
  /**
   * Gets the _id of the pressed group.
   */
  onGroupPress: (id: string) => void;
  /** Why they are not known yet. */
  failure?: string;
  /**
   * Reaches the user only through FirstLoad, so it can be called only while groups is undefined.
   */
  onRetry: () => void;
};

/** Who somebody is, and what they have set up. */
export function PersonCard({
  userId,
  username,
  name,
  customFields,
  onMessage,
  isOpening,
  groups,
  onGroupPress,
  failure,
  onRetry,
}: Props) {
  // FlatList needs an array, so undefined and null both become an empty one here; the header and
  // the empty component look at groups itself to tell them apart.
  return (
    <FlatList
      data={groups ?? []}
      keyExtractor={({ _id }) => _id}
      getItemLayout={(_, index) => ({ length: ROW_HEIGHT, offset: ROW_HEIGHT * index, index })}
      ItemSeparatorComponent={List.Separator}
      ListFooterComponent={groups?.length ? List.Separator : null}
      ListHeaderComponent={
        <>
          <InfoCard
            avatar={{ text: username, type: 'd' }}
            userId={userId}
            title={name ?? undefined}
            lines={[
              ['Halvora号：', username],
              ['公司简称：', text(customFields?.company)],
              ['职位：', text(customFields?.title)],
            ]}
            onMessage={onMessage}
            isOpening={isOpening}
          />
          {groups === undefined ? null : <GroupsHeading />}
        </>
      }
      ListEmptyComponent={
        groups === undefined ? <FirstLoad failure={failure} onRetry={onRetry} /> : groups && <NoGroups />
      }
      renderItem={({ item }) => <GroupRow group={item} onPress={() => onGroupPress(item._id)} />}
    />
  );
}

/**
 * Left out while groups is undefined, so the loading state stands without a heading.
 */
function GroupsHeading() {
  const { backgroundColor, headerTintColor, controlText } = useColors();
  return (
    <View style={[styles.heading, { backgroundColor }]}>
      <CustomIcon name="channel-public" size={18} color={headerTintColor} />
      <Text style={[sharedStyles.textMedium, { color: controlText }]}>TA的项目组</Text>
    </View>
  );
}

/**
 * Drawn for an empty array only, when it is certain that there are no groups.
 */
function NoGroups() {
  const { backgroundColor, auxiliaryText } = useColors();
  return (
    <Text style={[sharedStyles.textRegular, styles.empty, { backgroundColor, color: auxiliaryText }]}>
      {i18n.t('No_project_groups')}
    </Text>
  );
}

function GroupRow({ group, onPress }: { group: ServerRoom; onPress: () => void }) {
  // The order matters: fname falls back to name, which by then has its own default. A group with
  // only name 'Alpha' is titled 'Alpha' and gets the test ID 'directory-view-item-alpha'; one with
  // neither gets empty texts.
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
