import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';

import { afterTyping } from '@/lib/afterTyping';
import { errorText } from '@/lib/errorText';
import { events, logError, logEvent } from '@/lib/log';
import { store, useAppSelector } from '@/store';
import { closeSearchHeader, openSearchHeader, setSearch } from '@/store/actions/rooms';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { localSearch, search, type SearchResult } from '@/sync/rooms/search';

/** The server is asked once the typing pauses. */
const TYPING_PAUSE = 300;

export function startSearch() {
  logEvent(events.RL_SEARCH);
  store.dispatch(openSearchHeader());
}

/** Answers whether there was a search to end. */
export function endSearch(): boolean {
  if (!store.getState().rooms.showSearchHeader) return false;
  Keyboard.dismiss();
  store.dispatch(closeSearchHeader());
  store.dispatch(setSearch(''));
  return true;
}

type Found = {
  rooms: SearchResult[];
  /** The server was asked too. */
  isComplete: boolean;
  /** Why nothing could be looked for. */
  failure?: string;
};

/** What the search field's text finds: at once what is at hand, then what the server adds. */
export function useRoomSearch(): Found & { retry: () => void } {
  const text = useAppSelector((state) => state.rooms.searchText);
  const ownName = useAppSelector((state) => getUserSelector(state).username);
  // Rooms that arrive during a search are found too.
  const isLoading = useAppSelector((state) => state.rooms.isFetching);
  const [found, setFound] = useState<Found>({ rooms: [], isComplete: false });
  const [round, setRound] = useState(0);

  useEffect(() => {
    const context = getContext();
    if (!context) return;
    let isWanted = true;
    const show = (isComplete: boolean) => (rooms: SearchResult[]) => {
      if (isWanted) setFound({ rooms: rooms.filter(({ rid }) => rid !== ownName), isComplete });
    };
    const atHand = localSearch(context, { text });
    atHand.then(show(false)).catch(logError);
    const stopAsking = afterTyping(() => {
      search(context, { text }, atHand)
        .then(show(true))
        .catch((error) => {
          logError(error);
          if (isWanted) setFound({ rooms: [], isComplete: false, failure: errorText(error) });
        });
    }, TYPING_PAUSE);
    return () => {
      isWanted = false;
      stopAsking();
    };
  }, [text, ownName, isLoading, round]);

  return { ...found, retry: () => setRound((count) => count + 1) };
}
