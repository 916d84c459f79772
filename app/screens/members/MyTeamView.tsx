/*
 * Shows the user's team: a card with the two counts, and below it the members page by page. The
 * counts are asked for first, because the team's count decides whether there is a list at all and
 * serves as the total for its pages. Each page starts as a list of ids, which are then turned into
 * people by one joint request, with single requests for those it didn't return. Pressing a member
 * opens a direct conversation.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { shallowEqual } from 'react-redux';

import { TEAM_PAGE } from '@/client/operations/membership';
import type { ServerUser } from '@/client/operations/types';
import { showErrorAlert } from '@/lib/alert';
import { mayPass } from '@/lib/askAgain';
import { Avatar } from '@/screens/shared/Avatar';
import { DirectoryItem } from '@/screens/shared/DirectoryItem';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { PagedRows } from '@/screens/shared/PagedRows';
import type { LoadPage } from '@/screens/shared/pages';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useComplaint } from '@/screens/shared/useComplaint';
import { usePages } from '@/screens/shared/usePages';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { byId } from '@/sync/catalogues/storeRecords';
import { getContext, type ServerContext } from '@/sync/context';
import { goRoom } from '@/sync/rooms/goRoom';
import { useColors } from '@/theme';
import { growWithText } from '@/ui/growWithText';
import { Notice } from '@/ui/Notice';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { useOnePress } from '@/ui/useOnePress';

import { REQUEST_FAILED } from './requestFailed';

/** Somebody whose record can't be read is known by the id alone. */
type Member = Pick<ServerUser, '_id'> & Partial<ServerUser>;

const PAGE = { size: TEAM_PAGE };
/**
 * Given to the list as the height of a row and to the row's style as its least height, so that the
 * two agree.
 */
const ROW_HEIGHT = growWithText(80);

/**
 * Gives one member for each id, in the order of the ids. If the joint request fails, it counts as
 * having found nobody, and each id is then asked for by itself.
 */
async function findMembers({ client }: ServerContext, ids: string[]): Promise<Member[]> {
  // One by one, they would be more calls than some servers take.
  const found = byId(await client.getUserInfoByIds(ids.join(',')).catch(() => undefined));
  const failures: unknown[] = [];
  const members = await Promise.all(
    ids.map(async (_id): Promise<Member> => {
      try {
        // The id is written last, so the member keeps the id that was asked for whatever the
        // record holds.
        return { ...(found.get(_id) ?? (await client.getUserInfo(_id)).user), _id };
      } catch (error) {
        // The error is kept rather than thrown, as a single rejection would make Promise.all
        // reject the whole page.
        failures.push(error);
        return { _id };
      }
    }),
  );
  // One who can't be read must not keep the others away. Where it is everybody, the page is asked for again.
  const passing = failures.find(mayPass);
  // With three ids and one failure, the page has three rows, one of them with an id only. With
  // three failures it throws if mayPass accepts one of them, and otherwise returns three bare ids.
  // An empty page has no failures and passes through.
  if (passing && failures.length === ids.length) throw passing;
  return members;
}

const loadTeam =
  (context: ServerContext, total: number): LoadPage<Member> =>
  async (offset) => {
    // Turns an offset in rows into a page number that starts at 1: offset 0 asks for page 1, and
    // an offset of twice TEAM_PAGE for page 3. Rounding keeps the number whole when the offset
    // isn't an exact multiple.
    const ids = await context.client.getTeamMemberIds(Math.round(offset / TEAM_PAGE) + 1);
    return { items: await findMembers(context, ids), total };
  };

/** Everybody who came by the user's invitations, and by theirs in turn. */
export function MyTeamView() {
  // Taken once, when the screen opens, so that all its pages come from the same server context.
  const [context] = useState(getContext);
  const { answer: counts, failure, retry } = useAnswer('team', ({ client }) => client.getTeamCounts());
  return (
    <ThemedSafeAreaView testID="invite_friend-view">
      <ThemedStatusBar />
      {context && counts ? (
        <>
          <TeamCard {...counts} />
          {counts.teamCount > 0 ? <Members context={context} count={counts.teamCount} /> : <NoMembers />}
        </>
      ) : (
        <FirstLoad failure={failure} onRetry={retry} />
      )}
    </ThemedSafeAreaView>
  );
}

const NoMembers = () => <Notice icon="teams" title="您还没有团员，赶快邀请您的好友加入您的Halvora吧" />;

/**
 * The counts come from the server's answer, while the name and username are those of the signed-in
 * user in the store.
 */
function TeamCard({ directCount, teamCount }: { directCount: number; teamCount: number }) {
  const { backgroundColor, titleText, bodyText, tintColor } = useColors();
  const { username, name } = useAppSelector(getUserSelector, shallowEqual);
  const small = [sharedStyles.textRegular, styles.small, { color: bodyText }];
  const number = { color: tintColor };
  return (
    <View style={[styles.card, { backgroundColor }]}>
      <Avatar text={username} size={100} />
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[sharedStyles.textMedium, styles.name, { color: titleText }]}>
          {name}
          <Text style={small}>(团队)</Text>
        </Text>
        <Text style={small}>Halvora号:{username}</Text>
        <Text style={small}>
          直推:<Text style={number}>{directCount}人</Text>
          {'　'}团队:<Text style={number}>{teamCount}人</Text>
        </Text>
      </View>
    </View>
  );
}

function Members({ context, count }: { context: ServerContext; count: number }) {
  const { separatorColor } = useColors();
  // Kept between renders so that the loader stays the same function until the context or the count
  // changes.
  const load = useMemo(() => loadTeam(context, count), [context, count]);
  const pages = usePages(load, PAGE);

  useComplaint(pages, () => showErrorAlert(REQUEST_FAILED.message, REQUEST_FAILED.title));

  const open = useOnePress(({ _id, username, name }: Member) => {
    // A member known by the id alone has no username to open a conversation with, so the press
    // does nothing.
    if (!username) return;
    void goRoom({ item: { _id, username, fname: name, t: 'd', search: true, backKey: 'MyTeamView' } });
  });

  return (
    <PagedRows
      pages={pages}
      rowHeight={ROW_HEIGHT}
      canRefresh
      renderItem={(member) => (
        <DirectoryItem
          title={member.name || member.username || ''}
          description={member.username && `Halvora号:${member.username}`}
          avatar={member.username}
          type="d"
          onPress={() => open(member)}
          style={[styles.row, sharedStyles.separatorBottom, { borderColor: separatorColor }]}
          testID={`team-member-${member.username ?? member._id}`}
        />
      )}
      empty={<NoMembers />}
    />
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 15, padding: 15, marginBottom: 10 },
  texts: { flex: 1, gap: 6 },
  name: { fontSize: 18, lineHeight: 24 },
  small: { fontSize: 12, lineHeight: 18 },
  row: { minHeight: ROW_HEIGHT },
});
