import type { ServerDatabase } from '@/database';
import { oneFor } from '@/lib/oneFor';
import type { inOrder } from '@/platform/inOrder';

import type { RoomFields } from './merge';

/** A field of a room that the user has changed here, while the server has yet to answer. */
type PendingField = {
  rid: string;
  field: string;
  /** The latest of the user's choices. */
  choice: { value: unknown };
  /** What the server has, as far as is known here, and how often it has told of it. */
  accepted: unknown;
  told: number;
  /** Hears that what the server tells is what the user has chosen. */
  onConfirmed?: () => void;
  inTurn: ReturnType<typeof inOrder>;
};

export const getPendingFields = oneFor((_: ServerDatabase) => new Map<string, PendingField>());

export const isBeingChanged = (database: ServerDatabase, rid: string) =>
  [...getPendingFields(database).values()].some((pending) => pending.rid === rid);

/**
 * Keeps what the user has chosen in what is about to be stored of a room, until it is answered: each message brings news of
 * the whole room, and those from before would turn a switch back for a moment.
 */
export function keepChosen(database: ServerDatabase, rid: string, fields: RoomFields) {
  for (const pending of getPendingFields(database).values()) {
    const { field, choice } = pending;
    if (pending.rid !== rid || !(field in fields)) continue;
    pending.accepted = fields[field];
    pending.told++;
    fields[field] = choice.value;
    if (pending.accepted === choice.value) pending.onConfirmed?.();
  }
}
