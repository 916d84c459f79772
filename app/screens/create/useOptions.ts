import { useEffect, useState } from 'react';

import { errorText } from '@/lib/errorText';
import { logError } from '@/lib/log';
import { getContext, type ServerContext } from '@/sync/context';

const TYPING_PAUSE = 300;

/**
 * What a choice offers for the text in its search field, and the latest while there is none. `find` has to stay the same.
 */
export function useOptions<Option>(find: (context: ServerContext, text: string) => Promise<Option[]>) {
  const [text, setText] = useState('');
  const [found, setFound] = useState<{ options: Option[]; failure?: string }>({ options: [] });

  useEffect(() => {
    let isWanted = true;
    const search = async () => {
      const context = getContext();
      const options = context ? await find(context, text) : [];
      if (isWanted) setFound({ options });
    };
    const fail = (error: unknown) => {
      logError(error);
      if (isWanted) setFound({ options: [], failure: errorText(error) });
    };
    const timer = setTimeout(() => void search().catch(fail), text ? TYPING_PAUSE : 0);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [find, text]);

  return { ...found, onSearch: setText, onClose: () => setText('') };
}
