import { store } from '@/shell/store';
import { setActiveUsers } from '@/shell/store/actions/activeUsers';
import type { ActiveUsers, Presence } from '@/shell/store/types';

/** People come and go all the time; the screens hear of it in batches. */
const FLUSH_AFTER = 10_000;

let collected: ActiveUsers = {};
let timer: ReturnType<typeof setTimeout> | undefined;

export function collectPresence(userId: string, presence: Presence) {
  collected[userId] = presence;
  timer ??= setTimeout(() => {
    const activeUsers = collected;
    collected = {};
    timer = undefined;
    store.dispatch(setActiveUsers(activeUsers));
  }, FLUSH_AFTER);
}
