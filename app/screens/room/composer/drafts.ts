import { findRecord } from '@/database';
import { logError } from '@/lib/log';
import type { ServerContext } from '@/sync/context';
import { endNote, findNotes, noteInstantly } from '@/sync/messages/instantNotes';
import { getMessageById, getThreadMessageById } from '@/sync/messages/lookups';

import type { Reply } from './composeMessage';

/** A room, or a thread in it. */
export type Place = { rid: string; tmid?: string };

/** So much typing is lost at worst when the app dies. */
const SAVE_DELAY = 500;

const nameOf = ({ rid, tmid }: Place) => `draft-${tmid ?? rid}/`;

const threadKey = (tmid: string) => `thread-draft-${tmid}`;

/** Puts a text that comes back in front of what has been typed since. */
export const joinTexts = (returned: string, typed: string) => [returned, typed].filter(Boolean).join('\n');

/** Takes it out again. */
export const partTexts = (returned: string, joined: string) =>
  joined.startsWith(returned) ? joined.slice(returned.length).replace(/^\n/, '') : joined;

const findRoom = ({ database }: ServerContext, rid: string) => findRecord(database.get('subscriptions'), rid);

async function loadStored(context: ServerContext, { rid, tmid }: Place): Promise<string> {
  const draft = tmid
    ? await context.database.localStorage.get<string>(threadKey(tmid))
    : (await findRoom(context, rid))?.draftMessage;
  return draft ?? '';
}

type KeptReply = Pick<Reply, 'room' | 'withMention'> & { id: string };

const replyKey = ({ rid, tmid }: Place) => `reply-draft-${tmid ?? rid}`;

/** Notes which message is being answered: the text alone would be sent as a message of its own. */
export async function keepReply({ database }: ServerContext, place: Place, reply: Reply | undefined) {
  const { localStorage } = database;
  if (!reply) return localStorage.remove(replyKey(place));
  const { message, withMention, room } = reply;
  const naming = room && { t: room.t, name: room.name };
  const kept: KeptReply = { id: message.id, withMention, room: naming };
  return localStorage.set(replyKey(place), kept);
}

/** The answer that a draft is. One that nothing was written to has ended as its place was left. */
export async function findReply(context: ServerContext, place: Place): Promise<Reply | undefined> {
  const kept = await context.database.localStorage.get<KeptReply>(replyKey(place));
  if (!kept) return undefined;
  const { id, ...reply } = kept;
  const draft = findNotes<string>(context, nameOf(place))[0] ?? (await loadStored(context, place));
  const message =
    draft.trim() && ((await getMessageById(context, id)) ?? (await getThreadMessageById(context, id)));
  if (message) return { ...reply, message };
  await keepReply(context, place, undefined);
  return undefined;
}

async function saveDraft(context: ServerContext, { rid, tmid }: Place, read: () => string) {
  const { database } = context;
  if (tmid) {
    // A thread may be open that has no record yet, so its draft stands apart from them.
    const { localStorage } = database;
    const text = read();
    await (text ? localStorage.set(threadKey(tmid), text) : localStorage.remove(threadKey(tmid)));
    return;
  }
  await database.write(async () => {
    const room = await findRoom(context, rid);
    // Only now: it may have been sent while this had to wait, and would stand in the field again.
    const text = read();
    if (!room || (room.draftMessage ?? '') === text) return;
    await room.update((record) => void (record.draftMessage = text || null));
  });
}

/** Stores what is being typed, soon and at the latest when the place is left. */
export function keepDraft(context: ServerContext, place: Place) {
  /** What isn't stored yet. Once it is, another page may have a newer text. */
  let text: string | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const save = () => {
    clearTimeout(timer);
    timer = undefined;
    if (text === undefined) return;
    let saved = text;
    saveDraft(context, place, () => (saved = text ?? saved))
      .then(() => {
        if (saved !== text) return;
        text = undefined;
        endNote(context, nameOf(place));
      })
      .catch(logError);
  };

  const note = (next: string) => {
    text = next;
    timer ??= setTimeout(save, SAVE_DELAY);
  };

  return {
    async load(): Promise<string> {
      const [latest] = findNotes<string>(context, nameOf(place));
      if (latest === undefined) return loadStored(context, place);
      note(latest);
      return latest;
    },
    note,
    /** Stores the text now. The page may end before the database has it. */
    flush() {
      if (text !== undefined) noteInstantly(context, nameOf(place), text);
      save();
    },
  };
}

/** Gives a text back to a place that the user has left. */
export async function returnToDraft(context: ServerContext, place: Place, text: string) {
  const keeper = keepDraft(context, place);
  keeper.note(joinTexts(text, await keeper.load()));
  keeper.flush();
}
