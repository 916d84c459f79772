import { useEffect, useState } from 'react';

import { logError } from '@/lib/log';
import { getContext, type ServerContext } from '@/sync/context';

const TYPING_PAUSE = 300;

/**
 * What a choice offers for the text in its search field, and the latest while there is none. `find` has to stay the same.
 */
export function useOptions<Option>(find: (context: ServerContext, text: string) => Promise<Option[]>) {
  const [text, setText] = useState('');
  const [options, setOptions] = useState<Option[]>([]);

  useEffect(() => {
    let isWanted = true;
    const search = async () => {
      const context = getContext();
      const found = context ? await find(context, text) : [];
      if (isWanted) setOptions(found);
    };
    // Where a search fails, the former options stay.
    const timer = setTimeout(() => void search().catch(logError), text ? TYPING_PAUSE : 0);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [find, text]);

  return { options, onSearch: setText, onClose: () => setText('') };
}
