import { type RefObject, useEffect, useMemo } from 'react';
import { AppState } from 'react-native';

import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';

import type { ComposerInputHandle } from './ComposerInput.types';
import { changeDraft, joinTexts, keepDraft, onDraftElsewhere, type Place, ReturnedTexts } from './drafts';

/** The latest open field of each place: a text may come back after the user has left and returned. */
const openFields = new Map<string, RefObject<ComposerInputHandle | null>>();

const returnedTexts = new Map<string, ReturnedTexts>();

/** Keeps the field's text with its place: over a restart, and when a text comes back after the user has left. */
export function useDraft(
  input: RefObject<ComposerInputHandle | null>,
  context: ServerContext | undefined,
  { rid, tmid }: Place,
) {
  const keeper = useMemo(() => context && keepDraft(context, { rid, tmid }), [context, rid, tmid]);

  const place = JSON.stringify([context?.server, rid, tmid]);

  useEffect(() => {
    openFields.set(place, input);
    return () => {
      if (openFields.get(place) === input) openFields.delete(place);
    };
  }, [place, input]);

  useEffect(() => {
    if (!keeper) return;
    keeper
      .load()
      .then((draft) => input.current?.change((typed) => joinTexts(draft, typed)))
      .catch(logError);
    const follow = async () => {
      const change = await keeper.findChange();
      if (change) input.current?.change((shown) => (shown === change.from ? change.to : shown));
    };
    const look = () => void follow().catch(logError);
    const stopHearing = onDraftElsewhere(look);
    const states = AppState.addEventListener('change', (state) => {
      if (state === 'active') look();
      else keeper.flush();
    });
    return () => {
      stopHearing();
      states.remove();
      keeper.flush();
    };
  }, [keeper, input]);

  return {
    note: (text: string) => keeper?.note(text),
    flush: () => keeper?.flush(),
    giveBack(text: string) {
      const returned = returnedTexts.get(place) ?? new ReturnedTexts();
      returnedTexts.set(place, returned);
      const add = (shown: string) => returned.add(text, shown);
      const field = openFields.get(place)?.current;
      if (field) field.change(add);
      else if (context) changeDraft(context, { rid, tmid }, add).catch(logError);
    },
    /** Takes out what has been given back. */
    takeAgain: (text: string) =>
      input.current?.change((shown) => returnedTexts.get(place)?.remove(text, shown) ?? shown),
  };
}
