import { type RefObject, useEffect, useMemo, useState } from 'react';

import type { CommandPreviewItem } from '@/client/operations/slashCommands';
import type { ServerContext } from '@/sync/context';

import type { ComposerInputHandle } from '../ComposerInput.types';
import { hasKeyboard } from '../hasKeyboard';
import type { Suggestion } from './lookUp';
import { createTracker, type Offer, type Previews } from './tracker';
import {
  complete,
  findTrigger,
  MENTIONS_TRACKING_TYPE_COMMANDS,
  MENTIONS_TRACKING_TYPE_EMOJIS,
  type Trigger,
} from './trigger';

/** An offer with the row that the keyboard would choose, or -1. */
type Shown = { offer: Offer; active: number };

export type Suggestions = {
  shown: Shown | undefined;
  choose: (suggestion: Suggestion) => void;
  choosePreview: (preview: CommandPreviewItem) => void;
};

type Options = {
  input: RefObject<ComposerInputHandle | null>;
  context: ServerContext | undefined;
  rid?: string;
  /** A command is to be run with what was chosen from its previews. */
  onPreview: (command: Previews, preview: CommandPreviewItem) => void;
};

/** How the names of emojis begin, and smileys such as ":-)" don't. */
const EMOJI = /^(?:[\p{L}\p{N}]|[+-]1$)/u;
/** People and rooms may be called "【财务】周可" or "_op". Smileys such as "@_@" have only signs before the second "@", or a "^". */
const NAME = /^[^@^\s]*[\p{L}\p{N}]/u;

/** Return keeps sending what is a text of its own, such as ":p" or a lone "@", until a row is chosen with the arrows. */
function isSearch({ type, keyword }: Trigger) {
  if (type === MENTIONS_TRACKING_TYPE_COMMANDS) return true;
  return type === MENTIONS_TRACKING_TYPE_EMOJIS
    ? keyword.length >= 2 && EMOJI.test(keyword)
    : NAME.test(keyword);
}

const isSame = (a: Trigger, b: Trigger) =>
  a.type === b.type && a.start === b.start && a.keyword === b.keyword;

function toShown(offer: Offer, last: Shown | undefined): Shown {
  // The server's answer adds to what stands there already.
  if (last && isSame(last.offer.trigger, offer.trigger)) return { offer, active: last.active };
  return { offer, active: hasKeyboard && 'suggestions' in offer && isSearch(offer.trigger) ? 0 : -1 };
}

/** Offers names for what is typed behind a sign, and puts the chosen one into the text. */
export function useSuggestions({ input, context, rid, onPreview }: Options) {
  const [shown, setShown] = useState<Shown>();
  const tracker = useMemo(
    () =>
      context &&
      createTracker({
        context,
        rid,
        read: () => input.current?.readWritten() ?? { text: '', cursor: 0 },
        show: (offer) => setShown((last) => offer && toShown(offer, last)),
      }),
    [context, rid, input],
  );
  useEffect(() => tracker?.stop, [tracker]);

  const readTrigger = () => {
    const written = input.current?.readWritten();
    return written && findTrigger(written);
  };

  const choose = ({ chosen }: Suggestion) => {
    const asked = shown?.offer.trigger;
    input.current?.change((text, cursor) => {
      const trigger = findTrigger({ text, cursor });
      const isThere = trigger && trigger.type === asked?.type && trigger.start === asked.start;
      return isThere ? complete({ text, cursor }, trigger, chosen) : { text, cursor };
    });
    input.current?.focus();
    tracker?.stop();
  };

  const choosePreview = (preview: CommandPreviewItem) => {
    if (shown && 'previews' in shown.offer) onPreview(shown.offer, preview);
  };

  const chooseByKey = ({ offer, active }: Shown, isReturn: boolean): boolean => {
    if (isReturn && active < 0) return false;
    const now = readTrigger();
    if (!now) return false;
    // The rows don't fit the last keys yet: neither they nor half a name is what the user means. A name that a blank
    // ends is whole, though.
    if (!isSame(now, offer.trigger)) return !(isReturn && 'suggestions' in offer && /\s/.test(now.keyword));
    const row = Math.max(active, 0);
    if ('previews' in offer) {
      choosePreview(offer.previews[row]!);
      return true;
    }
    const suggestion = offer.suggestions[row]!;
    if (isReturn && suggestion.chosen === now.keyword) return false;
    choose(suggestion);
    return true;
  };

  /** Answers whether the key meant the list and not the text. */
  const onKey = (key: string): boolean => {
    if (!shown) return false;
    const { offer, active } = shown;
    const count = 'previews' in offer ? offer.previews.length : offer.suggestions.length;
    if (!count) return false;
    switch (key) {
      case 'ArrowDown':
        setShown({ offer, active: (active + 1) % count });
        return true;
      case 'ArrowUp':
        setShown({ offer, active: (Math.max(active, 0) + count - 1) % count });
        return true;
      case 'Tab':
      case 'Enter':
        return chooseByKey(shown, key === 'Enter');
      case 'Escape':
        tracker?.dismiss(offer.trigger);
        return true;
      default:
        return false;
    }
  };

  return {
    suggestions: { shown, choose, choosePreview } satisfies Suggestions,
    onKey,
    follow: (isTyped: boolean) => (isTyped ? tracker?.follow() : tracker?.stop()),
  };
}
