import { useEffect, useRef } from 'react';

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
  const isKept = useRef(false);

  useEffect(() => {
    const restore = async () => {
      if (!(await localStorage.get(key))) return;
      isSecret.current = true;
      isKept.current = true;
    };
    restore().catch(logError);
  }, [localStorage, key]);

  const keep = (next: boolean) => {
    if (next === isKept.current) return;
    isKept.current = next;
    (next ? localStorage.set(key, true) : localStorage.remove(key)).catch(logError);
  };

  return {
    /** To be told of every change of the field. */
    note(text: string, isTyped: boolean) {
      if (text && isEncrypted) isSecret.current = true;
      // Whoever deletes it begins anew. What was taken to be sent may come back.
      if (!text && isTyped) isSecret.current = false;
      keep(text !== '' && isSecret.current);
    },
    /** Answers it for the text that has just left the field. */
    take() {
      const wasSecret = isSecret.current;
      isSecret.current = false;
      return wasSecret;
    },
    /** To be called before a secret text returns. */
    restore: () => void (isSecret.current = true),
  };
}
