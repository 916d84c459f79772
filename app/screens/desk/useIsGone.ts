import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { getUserSelector, isOmnichannelStatusAvailable } from '@/store/selectors';

import { findInquiry } from './takeVisitor';

/**
 * Whether the visitor in this room waits no more; no question without a room. The queue as the app has it may be older than
 * the notification that led here, so the server has the last word.
 */
export function useIsGone(rid: string | undefined): boolean {
  const isQueued = useAppSelector(({ inquiry }) => inquiry.queued.some((each) => each.rid === rid));
  // Nobody tells an agent off duty of visitors who go, so an answer from then is asked for anew.
  const isAvailable = useAppSelector((state) => isOmnichannelStatusAvailable(getUserSelector(state)));
  const { answer } = useAnswer(rid && !isQueued ? `${rid} ${isAvailable}` : undefined, async (context) => ({
    isWaiting: Boolean(await findInquiry(context, rid!)),
  }));
  return !isQueued && answer?.isWaiting === false;
}
