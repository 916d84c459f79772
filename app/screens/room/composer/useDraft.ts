import { type RefObject, useEffect, useMemo } from 'react';
import { AppState } from 'react-native';

import { logError } from '@/lib/log';
import { useLatest } from '@/lib/useLatest';
import type { ServerContext } from '@/sync/context';

import type { ComposerInputHandle } from './ComposerInput.types';
import { changeDraft, joinTexts, keepDraft, onDraftElsewhere, type Place, ReturnedTexts } from './drafts';

type OpenField = {
  input: RefObject<ComposerInputHandle | null>;
  flush: () => void;
  loadAgain: () => void;
};

/**
 * The open fields of each place, the latest last: a quote in a thread leads into its room a second time, above the first. A
 * text may also come back after the user has left and returned.
 */
const openFields = new Map<string, OpenField[]>();

const returnedTexts = new Map<string, ReturnedTexts>();

/**
 * Keeps the field's text with its place: over a restart, and when a text comes back after the user has left. Once a second field
 * of the place has closed, this one takes over what stands there now; it then tells whether there was or is any text.
 */
export function useDraft(
  input: RefObject<ComposerInputHandle | null>,
  context: ServerContext | undefined,
  { rid, tmid }: Place,
  onTakenOver?: (isWritten: boolean) => void,
) {
  const keeper = useMemo(() => context && keepDraft(context, { rid, tmid }), [context, rid, tmid]);

  const place = JSON.stringify([context?.server, rid, tmid]);

  const tellRef = useLatest(onTakenOver);

  useEffect(() => {
    if (!keeper) return;
    const load = async () => {
      const before = input.current?.read() ?? '';
      const draft = await keeper.load();
      const isStored = keeper.isStored();
      input.current?.change((shown) => (isStored && shown === before ? draft : joinTexts(draft, shown)));
      return Boolean(before || draft);
    };
    const field: OpenField = {
      input,
      flush: keeper.flush,
      loadAgain: () => void load().then((isWritten) => tellRef.current?.(isWritten), logError),
    };
    const below = openFields.get(place) ?? [];
    openFields.set(place, [...below, field]);
    below.at(-1)?.flush();
    load().catch(logError);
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
      const fields = openFields.get(place)!;
      const others = fields.filter((other) => other !== field);
      openFields.set(place, others);
      if (fields.at(-1) === field) others.at(-1)?.loadAgain();
    };
  }, [keeper, input, place, tellRef]);

  return {
    note: (text: string) => keeper?.note(text),
    flush: () => keeper?.flush(),
    giveBack(text: string) {
      const returned = returnedTexts.get(place) ?? new ReturnedTexts();
      returnedTexts.set(place, returned);
      const add = (shown: string) => returned.add(text, shown);
      const field = openFields.get(place)?.at(-1)?.input.current;
      if (field) field.change(add);
      else if (context) changeDraft(context, { rid, tmid }, add).catch(logError);
    },
    /** Takes out what has been given back. */
    takeAgain: (text: string) =>
      input.current?.change((shown) => returnedTexts.get(place)?.remove(text, shown) ?? shown),
  };
}
