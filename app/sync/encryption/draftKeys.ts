import { PreferenceStore } from '@/lib/preferenceStore';
import { E2E_DRAFT_ROOM_KEYS } from '@/lib/storageKeys';
import { inOrder } from '@/platform/inOrder';
import { runInOnePage } from '@/platform/onePage';

const nameFor = (server: string) => `${server}-${E2E_DRAFT_ROOM_KEYS}`;

const readAll = async (name: string) =>
  (await PreferenceStore.getMapAsync<Record<string, string | null>>(name)) ?? {};

const run = inOrder();

/** All rooms share one stored value: each change waits for the last one, that of another page too. */
const inTurn = (name: string, job: () => Promise<void>) => run(() => runInOnePage(name, job));

/**
 * The key that this device makes for a room is kept from before the server hears of it: should the app end, or the answer be
 * lost, nobody else would have it, and no other key can take its place.
 */
export function draftKey(server: string, rid: string) {
  const name = nameFor(server);
  let current: Promise<string | null> | undefined;
  return {
    read: () => (current ??= readAll(name).then((all) => all[rid] ?? null)),
    async write(E2EKey: string | null) {
      current = Promise.resolve(E2EKey);
      await inTurn(name, async () =>
        PreferenceStore.setMapAsync(name, { ...(await readAll(name)), [rid]: E2EKey ?? undefined }),
      );
    },
  };
}

/** Only the keys of the user that they were made with open them. */
export function forgetDraftKeys(server: string) {
  const name = nameFor(server);
  return inTurn(name, () => PreferenceStore.removeItem(name));
}
