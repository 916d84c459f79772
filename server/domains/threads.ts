/*
 * Reads threads, lists them, and keeps track of who follows them and who has yet to read them. A
 * thread is an ordinary message whose `_id` its replies carry as `tmid`. Its followers stand in
 * its `replies`, while what a member has not read stands in `tunread` of their subscription. Calls
 * first pass through `readableThread` or a room check, then change these records in place and
 * announce them through `news`.
 */
import { joinedRoom, readableRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord, queryRecord, requireText, updatedSince } from '../calls/params';
import type { Message, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import { page } from './paging';
import type { Services } from './services';

export function addThreads({ calls, news }: Services) {
  /** The thread's first message and its replies, oldest first. */
  calls.method('getThreadMessages', ({ workspace, user }, given) => {
    const { messages } = workspace;
    const thread = readableThread(workspace, user, asRecord(given).tmid);
    // Replies keep the order of `inRoom`; nothing sorts them here.
    const replies = messages.inRoom(thread.rid).filter(({ tmid }) => tmid === thread._id);
    return [thread, ...replies].map((message) => messages.seenBy(user, message));
  });

  calls.method('readThreads', ({ workspace, user }, tmid) => {
    const thread = readableThread(workspace, user, tmid);
    const subscription = workspace.rooms.membership(thread.rid, user._id);
    // Someone who may read the room without being a member has no subscription, and reading is
    // then no error. Nothing is announced when the thread was not unread.
    if (subscription?.tunread.includes(thread._id)) {
      forget(subscription, thread);
      news.subscription(subscription);
    }
  });

  calls.rest('GET chat.getThreadsList', ({ workspace, user, query }) => {
    const { messages, rooms } = workspace;
    const { _id } = readableRoom(workspace, user, query.get('rid'));
    const text = (query.get('text') ?? '').toLowerCase();
    const unread = rooms.membership(_id, user._id)?.tunread ?? [];
    const kinds: Record<string, (thread: Message) => boolean> = {
      following: ({ replies }) => replies?.includes(user._id) ?? false,
      unread: (thread) => unread.includes(thread._id),
    };
    // Without a type every thread fits, and an empty search text is part of any message.
    const fits = kinds[query.get('type') ?? ''] ?? (() => true);
    // A count of 0 rules a message out as well, so one that lost its last reply is no longer
    // listed. The filter makes a new array, so the sort below leaves the stored order alone.
    const threads = messages
      .inRoom(_id)
      .filter((message) => message.tcount && fits(message) && message.msg.toLowerCase().includes(text));
    const isByStart = 'ts' in queryRecord(query, 'sort');
    // A thread begun at 9 with a reply at 12 comes before one begun at 10 with a reply at 11;
    // sorted by `ts`, it comes after it.
    const time = ({ ts, tlm = ts }: Message) => (isByStart ? ts : tlm).getTime();
    const { part, ...numbers } = page(
      threads.sort((a, b) => time(b) - time(a)),
      query,
    );
    return { threads: part.map((thread) => messages.seenBy(user, thread)), ...numbers };
  });

  /** Also those that lost their last reply: a client has to hear of it. */
  calls.rest('GET chat.syncThreadsList', ({ workspace, user, query }) => {
    const { messages } = workspace;
    const { _id } = readableRoom(workspace, user, query.get('rid'));
    const since = updatedSince(query);
    if (!since)
      throw new CallError('error-updatedSince-param-invalid', 'The "updatedSince" parameter is missing');
    // Tests `tlm` where the list above tests `tcount`, which is 0 once the replies are gone. A
    // change at exactly `since` is not sent again.
    const update = messages.inRoom(_id).filter(({ tlm, _updatedAt }) => tlm && _updatedAt > since);
    const remove = messages.deletedIn(_id).filter(({ _deletedAt }) => _deletedAt > since);
    return { threads: { update: update.map((thread) => messages.seenBy(user, thread)), remove } };
  });

  calls.rest('POST chat.followMessage', ({ workspace, user, body }) => {
    const thread = followable(workspace, user, requireText(body, 'mid'));
    // The set keeps a user who follows twice from being entered twice.
    thread.replies = [...new Set([...(thread.replies ?? []), user._id])];
    news.message(thread);
  });

  calls.rest('POST chat.unfollowMessage', ({ workspace, user, body }) => {
    const thread = followable(workspace, user, requireText(body, 'mid'));
    thread.replies = thread.replies?.filter((follower) => follower !== user._id);
    news.message(thread);
    // `followable` has already checked membership; this call is for the subscription.
    const { subscription } = joinedRoom(workspace, user, thread.rid);
    if (!subscription.tunread.includes(thread._id)) return;
    forget(subscription, thread);
    news.subscription(subscription);
  });
}

function readableThread(workspace: Workspace, user: User, id: unknown): Message {
  // A missing id becomes the text "undefined" and ends in the error below.
  const thread = workspace.messages.get(String(id));
  if (!thread) throw new CallError('error-invalid-message', 'There is no such thread');
  readableRoom(workspace, user, thread.rid);
  return thread;
}

function followable(workspace: Workspace, user: User, id: string): Message {
  const thread = readableThread(workspace, user, id);
  // Reading is enough to open a thread, but following it takes membership.
  joinedRoom(workspace, user, thread.rid);
  return thread;
}

/** The thread is no longer unread; the room neither, when nothing else in it was. */
function forget(subscription: Subscription, { _id }: Message) {
  const others = (ids: string[]) => ids.filter((id) => id !== _id);
  subscription.tunread = others(subscription.tunread);
  subscription.tunreadUser = others(subscription.tunreadUser);
  // Needs the shortened list from above. With t1 and t2 unread, forgetting t1 leaves t2, and the
  // alert stays on.
  if (subscription.unread === 0 && subscription.tunread.length === 0) subscription.alert = false;
}
