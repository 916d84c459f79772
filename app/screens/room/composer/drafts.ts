import { Q } from '@nozbe/watermelondb';

import { findRecord, prepareSave } from '@/database';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { instantStore } from '@/platform/instantStore';
import type { ServerContext } from '@/sync/context';
import { changePart, getOwnParts, hasPart, showDraft } from '@/sync/messages/draftParts';
import { endNote, findNotes, noteInstantly } from '@/sync/messages/instantNotes';
import { inTurnByRoom } from '@/sync/messages/inTurnByRoom';
import { getMessageById, getThreadMessageById } from '@/sync/messages/lookups';

import type { Reply } from './composeMessage';

/** A room, or a thread in it. */
export type Place = { rid: string; tmid?: string };

/** Whoever it goes to. Like a thread it needs no record. */
export const GROUP_SEND: Place = { rid: '', tmid: 'group-send' };

/** So much typing is lost at worst when the app dies. */
const SAVE_DELAY = 500;

const nameOf = ({ rid, tmid }: Place) => `draft-${tmid ?? rid}/`;

const threadKey = (tmid: string) => `thread-draft-${tmid}`;

/** Puts what was written before in front of what has been typed since. */
export const joinTexts = (before: string, typed: string) => [before, typed].filter(Boolean).join('\n');

/** What has come back to a place. It stands in front of what has been typed since, in the order in which it was written. */
export class ReturnedTexts {
  private texts: string[] = [];

  /** Answers what has been typed since. Where the texts stand in front no more, all that is there counts as that. */
  private findTyped(shown: string) {
    const joined = this.texts.join('\n');
    if (!`${shown}\n`.startsWith(`${joined}\n`)) this.texts = [];
    return this.texts.length ? shown.slice(joined.length + 1) : shown;
  }

  add(text: string, shown: string): string {
    const typed = this.findTyped(shown);
    this.texts.push(text);
    return joinTexts(this.texts.join('\n'), typed);
  }

  remove(text: string, shown: string): string {
    const typed = this.findTyped(shown);
    // The same may have been written twice.
    const place = this.texts.lastIndexOf(text);
    if (place >= 0) this.texts.splice(place, 1);
    return joinTexts(this.texts.join('\n'), typed);
  }
}

/** Where a draft is stored. What is read is what the file has: another page may have written it a moment ago. */
function findDraft({ database }: ServerContext, { rid, tmid }: Place) {
  const { localStorage } = database;
  // A thread may be open that has no record yet, so its draft stands apart from them.
  if (tmid) {
    return {
      read: async () => (await localStorage.get<string>(threadKey(tmid))) ?? '',
      write: (text: string) =>
        text ? localStorage.set(threadKey(tmid), text) : localStorage.remove(threadKey(tmid)),
    };
  }
  const member = database.get('subscriptions');
  const former = database.get('rooms');
  return {
    async read(): Promise<string> {
      for (const table of [member, former]) {
        const [row] = await table.query(Q.where('id', rid)).unsafeFetchRaw();
        if (row) return row.draft_message ?? '';
      }
      return '';
    },
    async write(text: string) {
      const room = await findRecord(member, rid);
      const left = room ? null : await findRecord(former, rid);
      await database.batch(
        room
          ? room.prepareUpdate((row) => void (row.draftMessage = text || null))
          : // Whoever was removed may be let in again.
            prepareSave(former, rid, left, (row) => void (row.draftMessage = text)),
      );
    },
  };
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
  const draft = findNotes<Left>(context, nameOf(place))[0]?.text ?? (await findDraft(context, place).read());
  const message =
    draft.trim() && ((await getMessageById(context, id)) ?? (await getThreadMessageById(context, id)));
  if (message) return { ...reply, message };
  await keepReply(context, place, undefined);
  return undefined;
}

/** What a page that ended had not stored yet, and which part of the stored draft that was to replace. */
type Left = { text: string; part: string[] };

/** A sign to the other pages, which may show what has just been changed or sent. */
const CHANGED = 'draft-changed';

export const onDraftElsewhere = (onChange: () => void) => instantStore.follow(CHANGED, onChange);

/** By room or thread, the latest text on its way to the database. */
const getStoring = oneFor((_: ServerContext) => new Map<string, Promise<unknown>>());

/** Stores what is being typed, soon and at the latest when the place is left. */
export function keepDraft(context: ServerContext, place: Place) {
  const draft = findDraft(context, place);
  const parts = getOwnParts(context);
  const storing = getStoring(context);
  const id = place.tmid ?? place.rid;
  const getForms = () => parts.get(id) ?? [];
  const getPart = () => getForms()[0] ?? '';
  /** What isn't stored yet. Once it is, another page may have a newer text. */
  let text: string | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let loading: Promise<string> | undefined;

  const store = async () => {
    // Else at once: the app may be about to sleep.
    if (loading) await loading.catch(() => {});
    await context.database.write(async () => {
      // Only now: it may have been sent while this had to wait, and would stand in the field again.
      const saved = text;
      if (saved === undefined) return;
      const [part, forms] = [getPart(), getForms()];
      // It may be sent, and the page end, before this is done.
      parts.set(id, [part, saved]);
      const stored = await draft.read();
      if (hasPart(stored, part) && saved === showDraft(part)) parts.set(id, [part]);
      else {
        const next = changePart(stored, forms, saved);
        if (next !== stored) await draft.write(next);
        parts.set(id, [saved]);
        instantStore.set(CHANGED, `${Date.now()}`);
      }
      if (saved !== text) return;
      text = undefined;
      endNote(context, nameOf(place));
    });
  };

  const save = () => {
    clearTimeout(timer);
    timer = undefined;
    if (text !== undefined) storing.set(id, store().catch(logError));
  };

  const note = (next: string) => {
    // The field tells too of what was put into it from there. Storing that again would bring back what another page, which
    // is still being typed in, has changed since.
    if (text === undefined && next === showDraft(getPart())) return;
    text = next;
    timer ??= setTimeout(save, SAVE_DELAY);
  };

  return {
    load(): Promise<string> {
      const load = async () => {
        // The user may be back before it is stored what stood here.
        await storing.get(id);
        const [left] = findNotes<Left>(context, nameOf(place));
        const stored = await draft.read().catch((error) => {
          if (!left) throw error;
          return left.part[0] ?? '';
        });
        parts.set(id, [stored]);
        const latest = showDraft(left ? changePart(stored, left.part, left.text) : stored);
        if (text !== undefined) text = joinTexts(latest, text);
        else if (left) note(latest);
        return latest;
      };
      loading = load().finally(() => (loading = undefined));
      return loading;
    },
    note,
    isStored: () => text === undefined,
    /** Stores the text now. The page may end before the database has it. */
    flush() {
      if (text !== undefined)
        noteInstantly(context, nameOf(place), { text, part: getForms() } satisfies Left);
      save();
    },
    /** What stands here may have been finished or sent in another page. Answers what it was and what it is now. */
    async findChange(): Promise<{ from: string; to: string } | undefined> {
      const part = getPart();
      const stored = await draft.read();
      // What is being typed stays.
      if (text !== undefined) return undefined;
      // What was read may be older than what has been stored or taken over meanwhile.
      if (getPart() !== part) return this.findChange();
      if (hasPart(stored, part)) return undefined;
      parts.set(id, [stored]);
      return { from: showDraft(part), to: showDraft(stored) };
    },
  };
}

const turns = inTurnByRoom();

/** Changes what stands in a place that the user has left. */
export const changeDraft = (context: ServerContext, place: Place, change: (draft: string) => string) =>
  turns(context.database, nameOf(place), async () => {
    const keeper = keepDraft(context, place);
    keeper.note(change(await keeper.load()));
    keeper.flush();
  });
