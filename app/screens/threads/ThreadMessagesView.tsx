/*
 * Shows the threads of a room, narrowed by a filter and by the text of the header search. Both are
 * passed to useThreads, which returns the room, the items and the paging that the list needs.
 * Choosing a filter happens in a dropdown over the list, and pressing a row opens the thread in a
 * RoomView. The header switches between the search field and a search button.
 */
import { useLayoutEffect, useState } from 'react';

import type { ThreadRecord } from '@/database';
import i18n from '@/i18n';
import { getUidDirectMessage } from '@/lib/rooms';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { PagedRows } from '@/screens/shared/PagedRows';
import { getBadgeColor } from '@/screens/shared/unreadColors';
import { useHeaderSearch } from '@/screens/shared/useHeaderSearch';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { threadTitle } from '@/sync/messages';
import { useColors, useTheme } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';
import { useOnePress } from '@/ui/useOnePress';

import { FilterRow } from './FilterRow';
import { type Filter, FILTERS } from './filters';
import { ThreadFilterDropdown } from './ThreadFilterDropdown';
import { ThreadItem } from './ThreadItem';
import { useThreads } from './useThreads';

/** The threads of one room. */
export function ThreadMessagesView({ navigation, route }: ScreenProps<'ThreadMessagesView'>) {
  const { rid } = route.params;
  const { theme } = useTheme();
  const { backgroundColor } = useColors();
  const userId = useAppSelector((state) => getUserSelector(state).id);
  const [filter, setFilter] = useState<Filter>('all');
  // Kept apart from the filter: choosing one changes the list beneath while the dropdown stays
  // open, and only onClose takes it away.
  const [isChoosing, setChoosing] = useState(false);
  const { text, isSearching, start, header } = useHeaderSearch({ navigation, route });
  // The text is trimmed here, so spaces around it make no difference to what is looked for.
  // Without a search text it is passed on as undefined.
  const { room, hasThreads, items, pages } = useThreads({ rid, text: text?.trim(), filter });

  // Options are merged into those set before, so leaving the search has to undo what its header
  // may have set. That is why some options are named here with the value undefined: left out, they
  // could keep the search's title and its styles.
  useLayoutEffect(() => {
    navigation.setOptions(
      isSearching
        ? header
        : {
            ...header,
            headerTitle: undefined,
            headerTitleAlign: 'center',
            headerTitleContainerStyle: undefined,
            headerRightContainerStyle: undefined,
            headerRight: () => (
              <HeaderButton.Container>
                <HeaderButton.Item
                  iconName="search"
                  accessibilityLabel={i18n.t('Search')}
                  onPress={start}
                  testID="thread-messages-view-search-icon"
                />
              </HeaderButton.Container>
            ),
          },
    );
  }, [navigation, isSearching, start, header]);

  const open = useOnePress((thread: ThreadRecord) => {
    // The thread's id goes along as tmid, next to the rid of the room it belongs to. Pushing adds
    // a new RoomView even if the room itself is already open below, so going back returns to this
    // list.
    NavigationService.push('RoomView', {
      rid,
      tmid: thread.id,
      name: threadTitle(thread),
      t: 'thread',
      roomUserId: getUidDirectMessage(room, userId),
    });
  });

  // The filter row appears only if there are threads, and the list only once items is set, so the
  // notice for an empty list doesn't show while they are still undefined. The list's key joins
  // filter and text, as in 'all abc' for the text 'abc'; a change in either mounts a new list that
  // starts at the top. The dropdown comes last in order to lie above everything else.
  return (
    <ThemedSafeAreaView style={{ backgroundColor }} testID="thread-messages-view">
      <ThemedStatusBar />
      {hasThreads ? (
        <>
          <FilterRow
            text={FILTERS[filter].shown}
            icon="filter"
            onPress={() => setChoosing(true)}
            testID="thread-messages-view-filter"
          />
          <List.Separator />
        </>
      ) : null}
      {items ? (
        <PagedRows
          key={`${filter} ${text ?? ''}`}
          pages={{ ...pages, items }}
          renderItem={({ thread }) => (
            <ThreadItem
              thread={thread}
              badgeColor={getBadgeColor({ subscription: room, messageId: thread.id, theme })}
              onPress={open}
            />
          )}
          empty={<Notice icon="threads" title={i18n.t(FILTERS[filter].none)} />}
        />
      ) : null}
      {isChoosing ? (
        <ThreadFilterDropdown current={filter} onSelect={setFilter} onClose={() => setChoosing(false)} />
      ) : null}
    </ThemedSafeAreaView>
  );
}
