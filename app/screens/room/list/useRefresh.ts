/*
 * Runs one refresh of a room or thread at a time and tells whether it is under way; a failure ends
 * it like a success.
 */
import { useState } from 'react';

import { showFailure } from '@/lib/showFailure';
import { isCurrent, type ServerContext } from '@/sync/context';
import { refreshMessages } from '@/sync/messages';

import type { Shown } from './messageQueries';

/** Loads what is shown anew when the user wishes. */
export function useRefresh(context: ServerContext, { rid, tmid }: Shown) {
  const [refreshing, setRefreshing] = useState(false);
  const refresh = async () => {
    if (refreshing) return;
    setRefreshing(true);
    try {
      await refreshMessages(context, { rid, tmid });
    } catch (error) {
      // An error that comes after the context has been replaced is dropped without a word.
      if (isCurrent(context)) showFailure(error);
    }
    setRefreshing(false);
  };
  return { refreshing, refresh: () => void refresh() };
}
