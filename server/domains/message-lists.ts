/*
 * Finds messages of one room by text, by conditions on their fields or by the files they carry.
 * Each call gets the room from readableRoom, gathers matches from inRoom and reverses them.
 * Cutting the page comes last, so the numbers returned beside the part cover all matches.
 */
import { families, readableRoom, requireType } from '../calls/access';
import { asRecord, queryRecord, requireText } from '../calls/params';
import { isWritten } from '../workspace/messages';
import { author } from '../workspace/users';
import { page } from './paging';
import type { Services } from './services';

/** Messages out of their place: those that hold a word, carry a mark or a file. The newest come first. */
export function addMessageLists({ calls }: Services) {
  calls.rest('GET chat.search', ({ workspace, user, query }) => {
    const { messages } = workspace;
    const { _id } = readableRoom(workspace, user, query.get('roomId'));
    const text = requireText(Object.fromEntries(query), 'searchText').toLowerCase();
    // Both sides are in lower case, so capitals make no difference. Encrypted messages are passed
    // over, since their text is not in clear. As filter makes a new list, the reverse below leaves
    // the stored order alone.
    const found = messages
      .inRoom(_id)
      .filter(
        (message) => isWritten(message) && message.t !== 'e2e' && message.msg.toLowerCase().includes(text),
      );
    return { messages: page(found.reverse(), query).part.map((message) => messages.seenBy(user, message)) };
  });

  for (const [family, type] of families) {
    calls.rest(`GET ${family}.messages`, ({ workspace, user, query }) => {
      const { messages } = workspace;
      const room = readableRoom(workspace, user, query.get('roomId'));
      requireType(room, type);
      const wanted = queryRecord(query, 'query');
      // The conditions are tested on what seenBy gives for this reader, not on the stored message.
      const found = messages
        .inRoom(room._id)
        .map((message) => messages.seenBy(user, message))
        .filter((message) => fits(message, wanted));
      const { part, ...numbers } = page(found.reverse(), query);
      return { messages: part, ...numbers };
    });

    calls.rest(`GET ${family}.files`, ({ workspace, user, query }) => {
      const room = readableRoom(workspace, user, query.get('roomId'));
      requireType(room, type);
      const files = workspace.messages.inRoom(room._id).flatMap(({ file, attachments, ts }) => {
        const upload = workspace.uploads.get(file?._id ?? '');
        const sender = upload && workspace.users.get(upload.userId);
        // The empty list makes flatMap drop messages without a file, and those whose upload or
        // sender is not found.
        if (!upload || !sender) return [];
        // content and dimensions are named only to keep them out of told.
        const { content, dimensions, ...told } = upload;
        const [{ title_link: url, description = '' } = {}] = attachments ?? [];
        return { ...told, description, url, uploadedAt: ts, user: author(sender) };
      });
      const { part, ...numbers } = page(files.reverse(), query);
      return { files: part, ...numbers };
    });
  }
}

/** Conditions name a field by its path, and its value or, with "$in", several to choose from. */
const fits = (message: object, conditions: Record<string, unknown>) =>
  Object.entries(conditions).every(([path, wanted]) => {
    // A plain value becomes a choice of one, so "a" and { $in: ["a"] } are tested alike. Every
    // condition must hold, and with none at all every message fits.
    const { $in: choice = [wanted] } = asRecord(wanted);
    return valuesAt(message, path.split('.')).some((value) => (choice as unknown[]).includes(value));
  });

/** All of them, where the path leads through lists. */
const valuesAt = (value: unknown, [name, ...rest]: string[]): unknown[] => {
  // For "starred._id" and two stars this gives both ids, and one match among them is enough. Where
  // the path ends at a list, its entries are the values.
  if (Array.isArray(value)) return value.flatMap((each) => valuesAt(each, name ? [name, ...rest] : []));
  return name ? valuesAt(asRecord(value)[name], rest) : [value];
};
