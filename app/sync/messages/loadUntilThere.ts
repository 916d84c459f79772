import { isStorageFailure } from '@/database';
import { Cancelled } from '@/lib/cancelled';
import { pause } from '@/lib/pause';

import type { ServerContext } from '../context';
import { untilAnswered } from '../untilAnswered';

/** The user may make room on the device at any time. */
export const STORE_AGAIN_AFTER = 10_000;

/** Hears that what a screen shows has been loaded, or why it was not; then too it may be tried again. */
export type OnLoad = (error?: unknown) => void;

/**
 * Loads what a screen shows, for as long as it is wanted and may still come. Answers whether it did; nothing when it is not
 * wanted any more.
 */
export async function loadUntilThere(
  context: ServerContext,
  name: string,
  load: () => Promise<void>,
  { isWanted, onLoad }: { isWanted: () => boolean; onLoad?: OnLoad },
): Promise<boolean | undefined> {
  const tryOnce = async () => {
    for (;;) {
      if (!isWanted()) throw new Cancelled();
      try {
        return await load();
      } catch (error) {
        if (isWanted()) onLoad?.(error);
        if (!isStorageFailure(error)) throw error;
      }
      await pause(STORE_AGAIN_AFTER);
    }
  };
  try {
    await untilAnswered(context, name, tryOnce);
  } catch {
    return isWanted() ? false : undefined;
  }
  if (!isWanted()) return undefined;
  onLoad?.();
  return true;
}
