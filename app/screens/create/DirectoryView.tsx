/*
 * Searches the server's directory by text and scope and opens what is pressed. Both inputs are
 * state of the screen and are turned into a page loader; the paging hook runs that loader, and the
 * list draws its items without the user's own entry. A press first turns the result into a room
 * item, which may need another request, and then navigates. Search and opening share one server
 * context, taken when the screen mounts.
 */
import { useMemo, useState } from 'react';

import type { DirectoryEntry } from '@/client/operations/directory';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { refusalStatus } from '@/platform/refusal';
import { DirectoryItem, ROW_HEIGHT } from '@/screens/shared/DirectoryItem';
import { PagedRows } from '@/screens/shared/PagedRows';
import type { LoadPage } from '@/screens/shared/pages';
import { useComplaint } from '@/screens/shared/useComplaint';
import { usePages } from '@/screens/shared/usePages';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext, type ServerContext } from '@/sync/context';
import { goRoom, type RoomItem } from '@/sync/rooms/goRoom';
import { getRoomSummary } from '@/sync/rooms/lookups';
import { watchScreen } from '@/sync/watchScreen';
import { useColors } from '@/theme';
import { Notice } from '@/ui/Notice';
import { SearchBox } from '@/ui/SearchBox';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { useOnePress } from '@/ui/useOnePress';

import { DirectorySearchScope, type Scope } from './DirectorySearchScope';

const PAGE = { size: 15, pause: 200 };

/**
 * The undefined entry for teams keeps the table complete for each scope, so the lookup compiles,
 * and the handler simply logs nothing for it.
 */
const SCOPE_EVENTS = {
  users: events.DIRECTORY_SEARCH_USERS,
  channels: events.DIRECTORY_SEARCH_CHANNELS,
  teams: undefined,
};

/**
 * The outer call fixes server, text and scope, and the function it returns takes just an offset
 * and a count. The paging hook can therefore fetch further pages without knowing what is being
 * searched for.
 */
const search =
  ({ client }: ServerContext, text: string, type: Scope): LoadPage<DirectoryEntry> =>
  async (offset, count) => {
    // People come in ascending order of username, rooms with the most members first: a channel of
    // 40 precedes one of 7.
    const { result, total } = await client.getDirectory({
      query: { text, type, workspace: 'all' },
      offset,
      count,
      sort: type === 'users' ? { username: 1 } : { usersCount: -1 },
    });
    return { items: result, total };
  };

/** The room that a result stands for, or the person. */
async function findRoom(context: ServerContext, found: DirectoryEntry): Promise<RoomItem> {
  const { _id, username, name, fname, t, teamMain } = found;
  // A username marks the result as a person. Its `_id` is then a user's and not a room's, so no
  // `rid` is set, and the entry's `name` becomes the `fname`.
  if (username) return { _id, username, fname: name, t: 'd', search: true };
  // A team's entry already holds all that is needed, with its `_id` as the `rid`. Any other room
  // is looked up by id, and a failure there ends in the catch of `open`.
  return teamMain ? { rid: _id, name, fname, t } : getRoomSummary(context, _id);
}

/** Finds people, teams and channels of the server, and opens them. */
export function DirectoryView({ navigation }: ScreenProps<'AddContactView'>) {
  const { backgroundColor } = useColors();
  const ownId = useAppSelector((state) => getUserSelector(state).id);
  // Passing the function itself makes React call it for the first render only, so the context does
  // not change under a running search.
  const [context] = useState(getContext);
  const [text, setText] = useState('');
  const [scope, setScope] = useState<Scope>('users');

  // A new loader is what tells the paging hook that the search has changed, so its identity must
  // hold between renders with equal inputs. Blank text such as two spaces gives no loader at all,
  // and the list then shows the hint instead of "no results".
  const load = useMemo(
    () => (context && text.trim() ? search(context, text.trim(), scope) : undefined),
    [context, text, scope],
  );
  const pages = usePages(load, PAGE);
  // Of the refusals just status 429, too many requests, gets its own alert from this callback.
  useComplaint(pages, () => {
    if (refusalStatus(pages.complaint) === 429) showErrorAlert('操作太频繁，请稍后再试！', i18n.t('Oops'));
  });
  // The user's own entry is dropped after loading, so a full page of 15 may show 14 rows while
  // `pages.items` still holds all 15.
  const others = useMemo(() => pages.items.filter(({ _id }) => _id !== ownId), [pages.items, ownId]);

  const open = useOnePress(async (found: DirectoryEntry) => {
    if (!context) return;
    // The watch has to begin before the lookup. Asked afterwards, it tells whether the result is
    // still wanted; if not, nothing navigates.
    const isAwaited = watchScreen();
    try {
      const item = await findRoom(context, found);
      if (!isAwaited()) return;
      // Back from the room leads to the contacts, not to this search.
      NavigationService.navigate('RoomsListView');
      await goRoom({ item, backKey: 'ContactsView' });
    } catch (error) {
      showFailure(error);
      // What was found may be gone.
      pages.reload();
    }
  });

  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="directory-view">
      <ThemedStatusBar />
      <SearchBox
        onChangeText={setText}
        onSubmitEditing={pages.isLoading ? pages.begin : pages.reload}
        testID="directory-view-search"
      />
      <DirectorySearchScope
        selected={scope}
        onChange={(chosen) => {
          // The event belongs to the scope just chosen; `scope` still holds the earlier one until
          // the next render.
          const event = SCOPE_EVENTS[chosen];
          if (event) logEvent(event);
          setScope(chosen);
        }}
      />
      <PagedRows
        pages={pages}
        items={others}
        rowHeight={ROW_HEIGHT}
        renderItem={(found) => <Result found={found} onPress={() => open(found)} />}
        empty={
          load ? (
            <Notice icon="search" title={i18n.t('No_results_found')} />
          ) : (
            <Notice icon="search" title={i18n.t('Directory_hint')} />
          )
        }
      />
    </ThemedSafeAreaView>
  );
}

function Result({ found, onPress }: { found: DirectoryEntry; onPress: () => void }) {
  const { separatorColor } = useColors();
  // The empty default for `name` lets the testID be lowercased even for an entry without one.
  const { _id, username, name = '', fname, t, description, usersCount, teamMain, federation } = found;
  // People and rooms fill the same row differently. The fallbacks use `||` because `name` may be
  // the empty default: a person with username "li" and no name is titled "li". A room prefers
  // `fname` for its title, while its avatar goes by `name`.
  const described = username
    ? {
        title: name || username,
        avatar: username,
        description: `Halvora号:${username}`,
        type: 'd',
        rightLabel: federation?.peer,
      }
    : {
        title: fname || name,
        avatar: name,
        description,
        type: t,
        teamMain,
        rightLabel: i18n.t('N_users', { n: usersCount }),
      };
  return (
    <DirectoryItem
      {...described}
      rid={_id}
      onPress={onPress}
      style={[sharedStyles.separatorBottom, { borderColor: separatorColor }]}
      testID={`directory-view-item-${name.toLowerCase()}`}
    />
  );
}
