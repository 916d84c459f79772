import { useEffect, useMemo, useState } from 'react';

import type { ServerUser } from '@/client/operations/types';
import { logError } from '@/lib/log';
import { useLatest } from '@/lib/useLatest';
import type { LoadPage } from '@/screens/shared/pages';
import { usePages } from '@/screens/shared/usePages';
import { getContext, type ServerContext } from '@/sync/context';

const PAGE = { size: 25 };
/** A search looks through everybody. */
const SEARCHED_AT_ONCE = 100;
/** More than a window holds. */
const SCREENFUL = 20;

const loadMembers =
  (
    { client }: ServerContext,
    rid: string,
    allUsers: boolean,
    isSearchingRef: { current: boolean },
  ): LoadPage<ServerUser> =>
  async (offset, count) => {
    const limit = isSearchingRef.current ? Math.max(count, SEARCHED_AT_ONCE) : count;
    const { records, isLast } = await client.getRoomMembers(rid, allUsers, offset, limit);
    return { items: records, total: isLast ? 0 : Infinity };
  };

/** What was typed, as a pattern. One that isn't finished, such as an open bracket, leaves the last one standing. */
function usePattern() {
  const [pattern, setPattern] = useState<RegExp>();
  const onChangeText = (text: string) => {
    try {
      const wanted = text.trim().toLowerCase();
      setPattern(wanted ? new RegExp(wanted) : undefined);
    } catch (error) {
      logError(error);
    }
  };
  return { pattern, onChangeText };
}

/** Those who are online in a room, or with `allUsers` everyone, as far as they are loaded; while searching, the hits among them. */
export function useMembers(rid: string, allUsers: boolean) {
  const [context] = useState(getContext);
  const { pattern, onChangeText } = usePattern();
  const isSearchingRef = useLatest(pattern !== undefined);
  const pages = usePages(
    useMemo(
      () => context && loadMembers(context, rid, allUsers, isSearchingRef),
      [context, rid, allUsers, isSearchingRef],
    ),
    PAGE,
  );
  const { items, loadMore } = pages;

  const members = useMemo(
    () =>
      pattern
        ? items.filter(({ username, name = '' }) =>
            [username, name].some((text) => pattern.test(text.toLowerCase())),
          )
        : items,
    [items, pattern],
  );

  // Few hits leave the list's end in view, so the rest of the members is looked through as well.
  const isSparse = pattern !== undefined && members.length < SCREENFUL;
  useEffect(() => {
    if (isSparse) loadMore();
  }, [isSparse, items, loadMore]);

  return { pages, members, onChangeText };
}
