import type { Account } from '@/client/operations/types';
import { type PersonRef, RecordFacts, type ServerDatabase } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { store } from '@/store';
import { isOnline } from '@/store/selectors';

import { byId } from '../catalogues/storeRecords';
import { getContext, isCurrent, type ServerContext } from '../context';
import { ASKED_AT_ONCE, fetchUsers } from '../streams/presence';
import { storePeople } from './storePeople';

// A message says what its author was called when it came. Names change, and user names change hands: whoever shows or reaches
// a person asks here for what they are called by now.

/** Those whose messages appear together are asked for together. */
const ASK_AFTER = 300;

const namesIn = oneFor(
  (database: ServerDatabase) =>
    new RecordFacts(database.get('users'), 'id', ({ id, username, name }): PersonRef | null =>
      username ? { _id: id, username, name: name ?? undefined } : null,
    ),
);

/** Someone whom a message names, as far as the device knows them. */
export function findPresent(told: PersonRef, context = getContext()): PersonRef {
  const known = context && namesIn(context.database).get(told._id);
  const isSame = !known || (known.username === told.username && (known.name ?? told.name) === told.name);
  return isSame ? told : known;
}

type Questions = { asked: Set<string>; wanted: Set<string>; timer?: ReturnType<typeof setTimeout> };

const questionsTo = oneFor((_: ServerContext): Questions => ({ asked: new Set(), wanted: new Set() }));

/** Hears when someone is called otherwise. Each session asks once, since nobody told of changes while there was none. */
export function followPerson(context: ServerContext, id: string, onChange: () => void) {
  want(context, id);
  return namesIn(context.database).follow(id, onChange);
}

function want(context: ServerContext, id: string) {
  const questions = questionsTo(context);
  if (questions.asked.has(id)) return;
  questions.asked.add(id);
  questions.wanted.add(id);
  questions.timer ??= setTimeout(() => {
    questions.timer = undefined;
    void askForWanted(context);
  }, ASK_AFTER);
}

AppEventEmitter.on('LOGGED_IN', () => {
  const context = getContext();
  if (!context) return;
  questionsTo(context).asked.clear();
  for (const id of namesIn(context.database).followed) want(context, id);
});

async function askForWanted(context: ServerContext) {
  const { asked, wanted } = questionsTo(context);
  const all = [...wanted];
  wanted.clear();
  // The next session asks for all who are on screen by then.
  if (!isCurrent(context) || !isOnline(store.getState())) return all.forEach((id) => asked.delete(id));
  for (let begin = 0; begin < all.length; begin += ASKED_AT_ONCE) {
    const ids = all.slice(begin, begin + ASKED_AT_ONCE);
    try {
      const people = await fetchPeople(context, ids);
      await storePeople(context, people.values());
      // What was stored of them may be old. Their messages know as much.
      ids.filter((id) => !people.has(id)).forEach(namesIn(context.database).forget);
    } catch (error) {
      ids.forEach((id) => asked.delete(id));
      logError(error);
    }
  }
}

/** Only the operator's servers tell of people who aren't there. */
async function fetchPeople(context: ServerContext, ids: string[]) {
  const people = await context.client.getUserInfoByIds(ids.join(',')).catch(() => undefined);
  return people?.length ? byId(people) : fetchUsers(context, ids);
}

/** Asks the server who someone is now. */
export async function askForPerson(context: ServerContext, id: string): Promise<Account> {
  const { user } = await context.client.getUserInfo(id);
  await storePeople(context, [user]).catch(logError);
  return user;
}
