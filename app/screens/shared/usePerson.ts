/*
 * Reads a person's present form through findPresent and renders again whenever followPerson
 * reports a change.
 */
import { useCallback, useState, useSyncExternalStore } from 'react';

import type { PersonRef } from '@/database';
import { getContext } from '@/sync/context';
import { findPresent, followPerson } from '@/sync/people/people';

/**
 * Serves as the unsubscribe function when there is no context or id to follow.
 */
const nothing = () => {};

/** Someone whom a message names, as they are called now. */
export function usePerson(told: PersonRef | undefined): PersonRef | undefined {
  const [context] = useState(getContext);
  const id = told?._id;
  const follow = useCallback(
    (onChange: () => void) => (context && id ? followPerson(context, id, onChange) : nothing),
    [context, id],
  );
  return useSyncExternalStore(follow, () => told && findPresent(told, context));
}
