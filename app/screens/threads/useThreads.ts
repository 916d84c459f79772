import { Q } from '@nozbe/watermelondb';
import { useEffect, useMemo, useState } from 'react';

import { holdsText, type ThreadRecord, useQuery } from '@/database';
import { usePages } from '@/screens/shared/usePages';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { listThreads } from '@/sync/messages';

import type { Filter } from './filters';

const PAGE = { size: 50 };
const SEARCH_PAGE = { size: 50, pause: 300 };
/** With fewer rows the end of the list is in sight. */
const SCREENFUL = 15;
/** What was loaded has found its way into the list by then. */
const DRAWN = 300;

const ROOM_COLUMNS = ['tunread', 'tunread_user', 'tunread_group'];
/** What decides which threads are listed, and in which order. */
const COLUMNS = ['tlm', 'replies'];

type Options = { rid: string; /** What to search for. */ text?: string; filter: Filter };

/** The room's threads as they are stored, the latest first. The server adds to them as the user scrolls. */
export function useThreads({ rid, text, filter }: Options) {
  const [context] = useState(getContext);
  const userId = useAppSelector((state) => getUserSelector(state).id) ?? '';
  const { rows: rooms } = useQuery(context?.database.get('subscriptions').query(Q.where('id', rid)), {
    columns: ROOM_COLUMNS,
  });
  const room = rooms?.[0];
  const { rows: threads } = useQuery(
    context?.database
      .get('threads')
      .query(
        Q.where('rid', rid),
        Q.where('tcount', Q.notEq(0)),
        ...(text ? [holdsText(['msg'], text)] : []),
        Q.sortBy('tlm', Q.desc),
      ),
    { columns: COLUMNS, subject: rid },
  );

  const all = usePages(
    useMemo(() => context && listThreads(context, rid), [context, rid]),
    PAGE,
  );
  const found = usePages(
    useMemo(() => (context && text ? listThreads(context, rid, text) : undefined), [context, rid, text]),
    SEARCH_PAGE,
  );
  const pages = text ? found : all;

  const tunread = room?.tunread;
  const items = useMemo(() => {
    const isShown = {
      all: () => true,
      following: ({ replies }: ThreadRecord) => Boolean(replies?.includes(userId)),
      unread: ({ id }: ThreadRecord) => Boolean(tunread?.includes(id)),
    };
    return threads?.filter(isShown[filter]).map((thread) => ({ _id: thread.id, thread }));
  }, [threads, filter, userId, tunread]);

  const { isLoading, isComplete, error, loadMore } = pages;
  const isShort = Boolean(items && items.length < SCREENFUL);
  const isWanting = isShort && !isLoading && !isComplete && !error;
  useEffect(() => {
    if (!isWanting) return;
    const timer = setTimeout(loadMore, DRAWN);
    return () => clearTimeout(timer);
  }, [isWanting, loadMore]);

  return { room, hasThreads: Boolean(threads?.length), items, pages };
}
