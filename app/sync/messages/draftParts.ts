import { oneFor } from '@/lib/oneFor';

import type { ServerContext } from '../context';

// Of two pages each may hold a text for the same room. Both stand in its stored draft, side by side, so that neither takes
// away the other's.

/** Its second sign is invisible: what the user writes has other line breaks. */
const BREAK = '\n\u2063';
const enclose = (text: string) => BREAK + text + BREAK;

/** What a stored draft reads as. */
export const showDraft = (draft: string) => draft.replaceAll(BREAK, '\n');

export const hasPart = (draft: string, part: string) => !part || enclose(draft).includes(enclose(part));

/**
 * Puts a text in the place of a part, which may be stored in any of some forms, or beside what is there if that has gone. Each
 * text stands there once.
 */
export function changePart(draft: string, forms: string[], text: string): string {
  const part = forms.find((form) => form && hasPart(draft, form));
  const place = part ? enclose(part) : '';
  const replace = (by: string) =>
    place
      ? enclose(draft)
          .replace(place, () => by)
          .slice(BREAK.length, -BREAK.length)
      : draft;
  const others = replace(BREAK);
  if (hasPart(others, text)) return others;
  return place ? replace(enclose(text)) : [draft, text].filter(Boolean).join(BREAK);
}

/**
 * Which part of a room's or thread's stored draft this page holds, by the id of that. While another form of it is being stored,
 * that follows: nobody can tell which of the two stands there.
 */
export const getOwnParts = oneFor((_: ServerContext) => new Map<string, string[]>());
