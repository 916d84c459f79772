import { useEffect, useState } from 'react';

import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';

import type { Reply } from './composeMessage';
import { findReply, keepReply, type Place } from './drafts';

/** The message that is being answered in a place, also when the user has left it with the answer half written. */
export function useReply(context: ServerContext, { rid, tmid }: Place, begun: Reply | undefined) {
  const [first] = useState(begun);
  const [reply, setReply] = useState(first);

  const changeReply = (next: Reply | undefined) => {
    setReply(next);
    keepReply(context, { rid, tmid }, next).catch(logError);
  };

  useEffect(() => {
    const restore = async () => {
      if (first) return keepReply(context, { rid, tmid }, first);
      const kept = await findReply(context, { rid, tmid });
      if (kept) setReply((current) => current ?? kept);
    };
    restore().catch(logError);
  }, [context, rid, tmid, first]);

  return [reply, changeReply] as const;
}
