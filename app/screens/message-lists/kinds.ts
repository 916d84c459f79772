/*
 * Defines the lists of a room's messages: how each loads its pages, what it shows when empty, and
 * what can be done with its rows. Messages come from a query with conditions that differ by kind.
 * Files come from a request of their own and are dressed as messages with one attachment, so that
 * the same rows can draw them. Both ways look up the room's type first and pass through toRecords
 * before they become list items.
 */
import type { ServerFile } from '@/client/operations/types';
import type { Attachment } from '@/database';
import type { TextKey } from '@/i18n';
import { isDrawing } from '@/platform/harmlessType';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { LoadPage } from '@/screens/shared/pages';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';
import { toRecords } from '@/sync/messages';
import { getRoomSummary } from '@/sync/rooms/lookups';
import type { GlyphName } from '@/ui/CustomIcon';

/** A message in a list, out of its place. */
export type Listed = { _id: string; message: RowMessage };

/**
 * Repeats the message's id as _id, the key by which a list can drop one of its items.
 */
export const toListed = (messages: RowMessage[]): Listed[] =>
  messages.map((message) => ({ _id: message.id, message }));

type Load = (context: ServerContext, rid: string) => LoadPage<Listed>;

export type Kind = {
  load: Load;
  empty: TextKey;
  icon: GlyphName;
  testID: string;
  /** What a long press offers: the message leaves the list. */
  removal?: { title: TextKey; icon: GlyphName; remove(context: ServerContext, id: string): Promise<unknown> };
  /** The message to go to, where a row isn't one itself. */
  findMessageId?: (context: ServerContext, rid: string, id: string) => Promise<string | undefined>;
};

/** The server has a way of its own to ask for each type of room. */
async function findType(context: ServerContext, rid: string) {
  // Asked for with every page. A room without a type stops the load with an error, since the
  // server can't be asked without one.
  const { t } = await getRoomSummary(context, rid);
  if (!t) throw new Error('The room is of a type that this app doesn’t know');
  return t;
}

async function query(context: ServerContext, rid: string, conditions: object, offset: number) {
  return context.client.getMessages(rid, await findType(context, rid), conditions, offset);
}

/**
 * Works in three steps: the conditions are fixed with the kind, the room when a screen opens, and
 * the offset with each page.
 */
const loadMessages =
  (getConditions: (userId?: string) => object): Load =>
  (context, rid) =>
  async (offset) => {
    // The user's id is read from the store at each load and not when KINDS is built, which happens
    // as the module loads.
    const conditions = getConditions(getUserSelector(store.getState()).id);
    const { messages, total } = await query(context, rid, conditions, offset);
    return { items: toListed(await toRecords(context, messages)), total };
  };

function toAttachment({ name: title, description, type = '', size, url }: ServerFile): Attachment {
  const about = { title, description };
  // Images that isDrawing picks out go on to the later checks, so they normally end as a plain
  // file link and aren't shown as a picture.
  if (type.includes('image') && !isDrawing(type)) return { ...about, image_url: url };
  if (type.includes('audio')) return { ...about, audio_url: url };
  if (type.includes('video')) return { ...about, video_url: url, video_size: size };
  // Whatever is left becomes a link: "application/pdf" ends here, as does a file without a type,
  // while "audio/mp4" was caught above.
  return { ...about, title_link: url, type: 'file' };
}

const loadFiles: Load = (context, rid) => async (offset) => {
  const { files, total } = await context.client.getFiles(rid, await findType(context, rid), offset);
  const messages = files.map((file) => {
    // The upload time stands in only where ts is undefined. The _id is that of the file, not of
    // the message that carried it.
    const { _id, user: u, ts = file.uploadedAt } = file;
    return { _id, rid, u, ts, attachments: [toAttachment(file)] };
  });
  return { items: toListed(await toRecords(context, messages)), total };
};

export const KINDS = {
  Files: {
    load: loadFiles,
    empty: 'No_files',
    icon: 'attach',
    testID: 'room-files-view',
    // Finds the message by the file it holds. An empty answer gives undefined, which the type
    // allows and the caller has to handle.
    findMessageId: async (context, rid, id) =>
      (await query(context, rid, { 'file._id': id }, 0)).messages[0]?._id,
  },
  Mentions: {
    load: loadMessages((id) => ({ 'mentions._id': { $in: [id] } })),
    empty: 'No_mentioned_messages',
    icon: 'mention',
    testID: 'mentioned-messages-view',
  },
  Starred: {
    load: loadMessages((id) => ({ 'starred._id': { $in: [id] } })),
    empty: 'No_starred_messages',
    icon: 'star',
    testID: 'starred-messages-view',
    removal: {
      title: 'Unstar',
      icon: 'star-filled',
      // Every row in this list is starred already, so the flag is the same for each of them.
      remove: ({ client }, id) => client.toggleStarMessage(id, true),
    },
  },
  Pinned: {
    load: loadMessages(() => ({ pinned: true })),
    empty: 'No_pinned_messages',
    icon: 'pin',
    testID: 'pinned-messages-view',
    removal: { title: 'Unpin', icon: 'pin', remove: ({ client }, id) => client.togglePinMessage(id, true) },
  },
} satisfies Record<string, Kind>;

/**
 * The names come from the table itself, so a new kind can be used in a route without a change
 * here.
 */
export type MessagesParams = { rid: string; name: keyof typeof KINDS };
