import { useEffect, useState } from 'react';

import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { getContext } from '@/sync/context';
import { localSearch, search, type SearchResult } from '@/sync/rooms/search';

type Found = {
  people: SearchResult[];
  /** The server was asked too. */
  isComplete: boolean;
  /** Why nobody could be looked for. */
  failure?: string;
};

const NOTHING: Found = { people: [], isComplete: false };

/** The people whose names hold a text: at once those at hand, then with them those whom the server finds. */
export function usePeopleSearch(text: string): Found {
  const wanted = text.trim();
  const [found, setFound] = useState(NOTHING);

  useEffect(() => {
    const context = getContext();
    if (!context || !wanted) return;
    const query = { text: wanted, filterRooms: false };
    let isWanted = true;
    const atHand = localSearch(context, query);
    atHand
      .then((people) => {
        // Until the server has answered too, nobody is no result: what was found before stays.
        if (isWanted && people.length) setFound({ people, isComplete: false });
        return search(context, query, atHand);
      })
      .then((people) => isWanted && setFound({ people, isComplete: true }))
      .catch((error) => {
        logError(error);
        if (isWanted) setFound({ people: [], isComplete: false, failure: errorText(error) });
      });
    return () => {
      isWanted = false;
    };
  }, [wanted]);

  return wanted ? found : NOTHING;
}
