import { useEffect, useState } from 'react';

import { getContext } from '@/sync/context';
import { getThreadName, toldTitle } from '@/sync/messages';

import type { RowMessage } from '../MessageContext';

/**
 * What the thread of a reply is called. Where the reply doesn't tell, as when its thread is older than the stored history,
 * it is looked up.
 */
export function useThreadTitle(reply: RowMessage): string {
  const told = 'tmsg' in reply ? toldTitle(reply) : undefined;
  const [found, setFound] = useState<string>();

  useEffect(() => {
    const context = getContext();
    const rid = 'tmid' in reply && reply.subscription.id;
    if (told || !context || !rid) return;
    let isShown = true;
    void getThreadName(context, rid, reply.tmid!, reply.id).then((title) => isShown && setFound(title));
    return () => {
      isShown = false;
    };
  }, [told, reply]);

  return told || found || '';
}
