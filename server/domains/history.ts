/*
 * Loads messages of a room by time range, by changes since a moment, around one message, or after
 * a moment. Each call first gets the room through readableRoom, then filters or slices
 * messages.inRoom, which it takes to be oldest first. Messages pass through seenBy for the user
 * who asks; deletions are given as they are recorded.
 */
import { readableRoom, requireFamily } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord, dateIn } from '../calls/params';
import { page } from './paging';
import type { Services } from './services';

/** Ways to load a room's messages: thread replies are among them. */
export function addHistory({ calls }: Services) {
  for (const [family, type] of Object.entries({ channels: 'c', groups: 'p', im: 'd' })) {
    /** The newest first. */
    calls.rest(`GET ${family}.history`, ({ workspace, user, query }) => {
      const room = readableRoom(workspace, user, query.get('roomId'));
      requireFamily(room, type);
      // A missing bound becomes infinite, so without both the whole room is found.
      const latest = dateIn(query, 'latest')?.getTime() ?? Infinity;
      const oldest = dateIn(query, 'oldest')?.getTime() ?? -Infinity;
      const isInclusive = query.get('inclusive') === 'true';
      const { messages } = workspace;
      const found = messages.inRoom(room._id).filter(({ ts }) => {
        const time = ts.getTime();
        // For oldest 100 and latest 200, messages at 101 to 199 are in; those at exactly 100 or
        // 200 need inclusive.
        return (time > oldest && time < latest) || (isInclusive && (time === oldest || time === latest));
      });
      // Reversing before paging makes the first page the newest messages. It turns only the
      // filtered copy.
      return { messages: page(found.reverse(), query).part.map((message) => messages.seenBy(user, message)) };
    });
  }

  calls.rest('GET chat.syncMessages', ({ workspace, user, query }) => {
    const { messages } = workspace;
    const { _id } = readableRoom(workspace, user, query.get('roomId'));
    const since = dateIn(query, 'lastUpdate');
    if (!since)
      throw new CallError('error-lastUpdate-param-invalid', 'The "lastUpdate" parameter is missing');
    // Going by the time of the change brings old messages that were edited since, too.
    const updated = messages.inRoom(_id).filter(({ _updatedAt }) => _updatedAt > since);
    return {
      result: {
        updated: updated.map((message) => messages.seenBy(user, message)),
        deleted: messages.deletedIn(_id).filter(({ _deletedAt }) => _deletedAt > since),
      },
    };
  });

  /** A message in the middle of what was written before and after it. */
  calls.method('loadSurroundingMessages', ({ workspace, user }, target, limit) => {
    const { messages } = workspace;
    const message = messages.get(String(asRecord(target)._id));
    if (!message) throw new CallError('error-invalid-message', 'The message does not exist');
    const all = messages.inRoom(readableRoom(workspace, user, message.rid)._id);
    // The target itself is one of the count. For 50 this is 24.5, so 25 messages before and 24
    // after; for 5 it is two on each side.
    const around = (countIn(limit) - 1) / 2;
    const index = all.indexOf(message);
    const first = Math.max(0, index - Math.ceil(around));
    const end = index + 1 + Math.floor(around);
    return {
      messages: all.slice(first, end).map((found) => messages.seenBy(user, found)),
      moreBefore: first > 0,
      moreAfter: end < all.length,
    };
  });

  /** The first ones after a moment. */
  calls.method('loadNextMessages', ({ workspace, user }, rid, after, limit) => {
    const { messages } = workspace;
    const { _id } = readableRoom(workspace, user, rid);
    // For a text that is no date the comparison below is false each time, and the list is empty.
    const time = after instanceof Date ? after : new Date(String(after));
    const later = messages.inRoom(_id).filter(({ ts }) => ts > time);
    return { messages: later.slice(0, countIn(limit)).map((message) => messages.seenBy(user, message)) };
  });
}

const countIn = (limit: unknown) => (typeof limit === 'number' && limit > 0 ? limit : 50);
