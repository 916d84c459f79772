import { useCallback, useEffect, useRef } from 'react';

import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';

import type { Place } from './drafts';

/**
 * Whether the text in a field was written while its room was encrypted. It is secret then, though somebody may switch that off
 * before it is sent, a moment or days later.
 */
export function useSecrecy(context: ServerContext, { rid, tmid }: Place, isEncrypted: boolean) {
  const { localStorage } = context.database;
  const key = `secret-draft-${tmid ?? rid}`;
  const isSecret = useRef(false);
  /** Of what has just left the field. Whoever deletes it, or sends only blanks, begins anew. */
  const wasSecret = useRef(false);
  const isKept = useRef(false);

  const load = useCallback(async () => {
    if (!(await localStorage.get(key))) return;
    isSecret.current = true;
    isKept.current = true;
  }, [localStorage, key]);
  useEffect(() => void load().catch(logError), [load]);

  const keep = (next: boolean) => {
    if (next === isKept.current) return;
    isKept.current = next;
    (next ? localStorage.set(key, true) : localStorage.remove(key)).catch(logError);
  };

  return {
    load,
    /** To be told of every change of the field. */
    note(text: string) {
      wasSecret.current = !text && isSecret.current;
      isSecret.current = text !== '' && (isSecret.current || isEncrypted);
      keep(isSecret.current);
    },
    /** Answers it for the text that is being sent, which has left the field or does so in a moment. */
    take() {
      const answer = isSecret.current || wasSecret.current;
      isSecret.current = false;
      wasSecret.current = false;
      return answer;
    },
    /** To be called before a secret text returns. */
    restore: () => void (isSecret.current = true),
  };
}
