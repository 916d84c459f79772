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

/** The rooms whose keys are still drafts. */
export const findDrafts = async (server: string) => Object.keys(await readAll(nameFor(server)));

/** Has the drafts follow the user to other keys: none but those that they were wrapped for open them. */
export function convertDrafts(server: string, convert: (E2EKey: string) => Promise<string | undefined>) {
  const name = nameFor(server);
  return inTurn(name, async () => {
    const drafts = Object.entries(await readAll(name));
    if (!drafts.length) return;
    const converted = drafts.map(async ([rid, E2EKey]) => [rid, E2EKey ? await convert(E2EKey) : undefined]);
    await PreferenceStore.setMapAsync(name, Object.fromEntries(await Promise.all(converted)));
  });
}
