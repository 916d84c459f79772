import { PreferenceStore } from '@/lib/preferenceStore';
import { E2E_DRAFT_ROOM_KEYS } from '@/lib/storageKeys';

/**
 * The key that this device makes for a room is kept from before the server hears of it: should the app end, or the answer be
 * lost, nobody else would have it, and no other key can take its place.
 */
export function draftKey(server: string, rid: string) {
  const name = `${server}-${E2E_DRAFT_ROOM_KEYS}`;
  const readAll = async () => (await PreferenceStore.getMapAsync<Record<string, string | null>>(name)) ?? {};
  let current: Promise<string | null> | undefined;
  return {
    read: () => (current ??= readAll().then((all) => all[rid] ?? null)),
    async write(E2EKey: string | null) {
      current = Promise.resolve(E2EKey);
      await PreferenceStore.setMapAsync(name, { ...(await readAll()), [rid]: E2EKey ?? undefined });
    },
  };
}
