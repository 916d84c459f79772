/*
 * Looks up the conversation with a person and hands it to onFound, showing the loading state, or
 * the failure with a retry, until then. The lookup is keyed by the person's _id, or the username
 * where there is none.
 */
import { useEffect, useEffectEvent } from 'react';

import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { findConversation } from '@/sync/rooms/findConversation';
import type { RoomItem } from '@/sync/rooms/goRoom';

type Props = { person: RoomItem & { username: string }; onFound: (room: RoomItem) => void };

/** Fills a room's screen until the conversation with a person is found, or begun. */
export function NewConversation({ person, onFound }: Props) {
  const { _id, username, fname } = person;
  const { answer, failure, retry } = useAnswer(_id ?? username, (context) =>
    findConversation(context, { _id, username, name: fname ?? undefined }),
  );
  // Reads the latest onFound without making it a dependency, so a new callback from the parent
  // doesn't report the same answer again.
  const open = useEffectEvent(onFound);
  useEffect(() => {
    if (answer) open(answer);
  }, [answer]);
  return <FirstLoad failure={failure} onRetry={retry} />;
}
