import { isPrivateAnswer } from '@/sync/messages';

import { useMessageContext } from '../MessageContext';
import type { RowFacts } from './types';

/** Leads to whoever wrote the message. An app that speaks to this user alone is nobody whom the server knows. */
export function useAuthorPress({ message, author, isOwn }: RowFacts): (() => void) | undefined {
  const { navToRoomInfo } = useMessageContext();
  if (!navToRoomInfo || !author || isOwn || isPrivateAnswer(message)) return undefined;
  return () => navToRoomInfo({ t: 'd', rid: author._id });
}
