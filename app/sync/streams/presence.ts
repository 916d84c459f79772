import { readAccount } from '@/client/operations/shapes';
import { isCancelled } from '@/lib/cancelled';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { id, list } from '@/lib/shapes';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { setActiveUsers } from '@/store/actions/activeUsers';
import { setUser } from '@/store/actions/login';
import type { ActiveUsers, Presence, UserStatus } from '@/store/types';

import { isOlderThan } from '../catalogues/isOlderThan';
import { byId } from '../catalogues/storeRecords';
import { getContext, isCurrent, type ServerContext } from '../context';
import { storePeople } from '../people/storePeople';
import { untilAnswered } from '../untilAnswered';

/** People come and go all the time; the screens hear of it no more often than this. */
const NEWS_INTERVAL = 1000;
/** The rows of a list that appear together are asked for together. */
const ASK_AFTER = 2000;
/** Their ids stand in the address, which a server on the way may refuse when it is long. */
export const ASKED_AT_ONCE = 300;

type Timer = ReturnType<typeof setTimeout>;
type Batches = {
  /** Told by the server, not yet shown. */
  news: ActiveUsers;
  newsTimer?: Timer;
  /** Users whose presence is still to be asked for. */
  wanted: Set<string>;
  wantedTimer?: Timer;
  /** For each answer under way, whose presence the server has told since it was asked. */
  toldSince: Set<Set<string>>;
};

// Each server has its own, so that nobody is looked for on another one.
const getBatches = oneFor((_: ServerContext): Batches => ({
  news: {},
  wanted: new Set(),
  toldSince: new Set(),
}));

/** To be called when the server tells someone's presence by itself: answers that were asked for before are older. */
export const notePresence = (context: ServerContext, userId: string) =>
  getBatches(context).toldSince.forEach((told) => told.add(userId));

/** The first news shows at once; what follows soon after waits and shows together. */
export function collectPresence(context: ServerContext, userId: string, presence: Presence) {
  const batches = getBatches(context);
  batches.news[userId] = presence;
  if (!batches.newsTimer) showNews(context, batches);
}

function showNews(context: ServerContext, batches: Batches) {
  const { news } = batches;
  batches.news = {};
  const hasNews = Object.keys(news).length > 0;
  batches.newsTimer = hasNews ? setTimeout(() => showNews(context, batches), NEWS_INTERVAL) : undefined;
  if (hasNews && isCurrent(context)) store.dispatch(setActiveUsers(news));
}

/** Asks for the presence of someone who is on screen. The answer goes to the store's `activeUsers`. */
export function getUserPresence(userId: string) {
  const context = getContext();
  // One that can't be asked for would keep away the answer for all.
  if (!context || !id(userId)) return;
  getBatches(context).wanted.add(userId);
  askLater(context);
}

function askLater(context: ServerContext) {
  const batches = getBatches(context);
  batches.wantedTimer ??= setTimeout(() => {
    batches.wantedTimer = undefined;
    // Those who are wanted before the login are asked for with it.
    if (isCurrent(context) && store.getState().login.isAuthenticated)
      getUsersPresence(context).catch(logError);
  }, ASK_AFTER);
}

/** Asks at once for those who are wanted, the latest first, and also for those whom an earlier try was to find. */
export async function getUsersPresence(context: ServerContext, alsoWanted?: string) {
  if (alsoWanted) getBatches(context).wanted.add(alsoWanted);
  await untilAnswered(context, 'presence', () => askForWanted(context)).catch((error) => {
    if (!isCancelled(error)) throw error;
    // A newer question may have been answered before this one had put back whom it was to find.
    if (getBatches(context).wanted.size) askLater(context);
  });
}

async function askForWanted(context: ServerContext) {
  const batches = getBatches(context);
  const { wanted } = batches;
  clearTimeout(batches.wantedTimer);
  batches.wantedTimer = undefined;
  // Older servers tell of everybody by themselves.
  if (!wanted.size || isOlderThan(context, '1.1.0')) return;
  const ids = [...wanted].slice(-ASKED_AT_ONCE);
  ids.forEach((id) => wanted.delete(id));
  const told = new Set<string>();
  batches.toldSince.add(told);
  const users = await fetchUsers(context, ids)
    .catch((error) => {
      ids.forEach((id) => wanted.add(id));
      throw error;
    })
    .finally(() => batches.toldSince.delete(told));
  if (wanted.size) askLater(context);
  if (!isCurrent(context)) return;

  const activeUsers: ActiveUsers = {};
  for (const id of ids.filter((each) => !told.has(each))) {
    const { status = 'offline', statusText } = users.get(id) ?? {};
    activeUsers[id] = { status: status as UserStatus, statusText };
  }
  const own = activeUsers[store.getState().login.user.id ?? ''];
  if (own) store.dispatch(setUser(own));
  store.dispatch(setActiveUsers(activeUsers));
  await storePeople(context, users.values()).catch(logError);
}

/** Whoever is missing in the answer isn't there. */
export async function fetchUsers(context: ServerContext, ids: string[]) {
  // Older servers answer with everybody who is there.
  const query = isOlderThan(context, '3.0.0') ? undefined : { ids: ids.join(',') };
  const reply = await context.client.get<{ success?: boolean; users?: unknown }>('users.presence', query);
  if (!reply.success) throw new Refusal({ status: 200, data: reply });
  return byId(list(readAccount)(reply.users));
}
