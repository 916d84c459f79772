import { useCallback, useState } from 'react';

import { pushPositiveEvent } from '@/lib/review';
import { showFailure } from '@/lib/showFailure';
import { tapLightly } from '@/platform/haptics';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { ServerContext } from '@/sync/context';
import { toggleReaction } from '@/sync/messages';

/** Sends reactions, and knows which message is about to get one and whose reactions are on show. */
export function useReactions(context: ServerContext) {
  const [reactingTo, reactionInit] = useState<RowMessage>();
  const [listed, setListed] = useState<RowMessage>();
  const close = useCallback(() => {
    reactionInit(undefined);
    setListed(undefined);
  }, []);

  return {
    reactingTo,
    listed,
    close,
    reactionInit,
    /** Adds the user's reaction, or takes it back. */
    onReactionPress(emoji: string, messageId: string) {
      toggleReaction(context, emoji, messageId).then(pushPositiveEvent, showFailure);
    },
    onReactionLongPress(message: RowMessage) {
      tapLightly();
      setListed(message);
    },
  };
}
