/*
 * Changes the marks on messages that are already there. Each call starts with asked, which finds
 * the message and the caller's membership in its room. Reactions, stars and pins then go onto the
 * message, and news passes it on; a complaint goes to workspace.reports instead and leaves the
 * message alone.
 */
import { joinedRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { requireText } from '../calls/params';
import { post } from '../live/posting';
import type { Message, Room, Subscription, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

/**
 * Letters, digits, "_", "+" and "-", with or without colons around them: ":+1:" and "+1" both give
 * "+1". A pictogram itself does not match.
 */
const EMOJI = /^:?([\p{L}\p{N}_+-]+):?$/u;

/** What people put on messages: reactions, stars, pins, complaints. */
export function addMessageMarks(services: Services) {
  const { calls, news } = services;

  /** Adds the caller's reaction or takes it back; "shouldReact" tells which of the two is meant. */
  calls.rest('POST chat.react', ({ workspace, user, body }) => {
    const { message, room, subscription } = asked(workspace, user, body);
    // Without a match exec gives null, the empty list stands in, and name is undefined.
    const [, name] = EMOJI.exec(requireText(body, body.emoji ? 'emoji' : 'reaction')) ?? [];
    if (!name) throw new CallError('error-not-allowed', 'Invalid emoji provided.');
    const mayWrite = workspace.permissions.allows('post-readonly', user, subscription);
    // In a read-only room, either the room's own permission to react or the right to write there
    // is enough.
    if (room.ro && !room.reactWhenReadOnly && !mayWrite) throw notAllowed('The room is readonly');

    const emoji = `:${name}:`;
    // Sets this emoji's entry apart. The remaining reactions become the whole record if the last
    // person takes theirs back.
    const { [emoji]: present, ...reactions } = message.reactions ?? {};
    const others = present?.usernames.filter((username) => username !== user.username) ?? [];
    // The count shrinks only if the caller was in the list: for "bob" in ["ann", "bob"], 1 differs
    // from 2. Without an entry both are 0.
    const hasReacted = others.length !== (present?.usernames.length ?? 0);
    // Without a boolean the call works as a switch. With one, a repeated request ends at the next
    // line and sends no news.
    const shouldReact = typeof body.shouldReact === 'boolean' ? body.shouldReact : !hasReacted;
    if (shouldReact === hasReacted) return;
    const usernames = shouldReact ? [...others, user.username] : others;
    // A reaction that grows or shrinks keeps its place.
    message.reactions = usernames.length > 0 ? { ...message.reactions, [emoji]: { usernames } } : reactions;
    news.message(message);
  });

  for (const [call, isStarred] of Object.entries({ starMessage: true, unStarMessage: false })) {
    calls.rest(`POST chat.${call}`, ({ workspace, user, body }) => {
      const { message } = asked(workspace, user, body);
      if (!workspace.settings.get('Message_AllowStarring')?.value) throw notAllowed();
      workspace.messages.setStar(message, user, isStarred);
      news.message(message);
    });
  }

  for (const [call, isPinned] of Object.entries({ pinMessage: true, unPinMessage: false })) {
    calls.rest(`POST chat.${call}`, ({ workspace, user, body }) => {
      const { message, room, subscription } = asked(workspace, user, body);
      const { permissions, settings } = workspace;
      const isAllowed = permissions.allows('pin-message', user, subscription);
      if (!isAllowed || !settings.get('Message_AllowPinning')?.value) throw notAllowed();
      const { _id, username } = user;
      // Must be read before the assignment overwrites it. Only the step from unpinned to pinned
      // posts a notice; pinning again just renews the time and the name.
      const wasPinned = message.pinned;
      Object.assign(message, { pinned: isPinned, pinnedAt: new Date(), pinnedBy: { _id, username } });
      news.message(message);
      if (isPinned && !wasPinned) {
        const { msg: text, u, ts } = message;
        // The notice has no text of its own; the pinned message's text, author and time travel in
        // this attachment.
        const attachments = [
          { text, author_name: u.name, author_icon: `/avatar/${encodeURIComponent(u.username)}`, ts },
        ];
        post(services, workspace, room, user, { t: 'message_pinned', msg: '', attachments });
      }
      return { message: workspace.messages.seenBy(user, message) };
    });
  }

  calls.rest('POST chat.reportMessage', ({ workspace, user, body }) => {
    const { message } = asked(workspace, user, body);
    const description = requireText(body, 'description');
    workspace.reports.push({ messageId: message._id, userId: user._id, description, ts: new Date() });
  });
}

/**
 * The room comes from the message and not from the body, so membership is checked where the
 * message really is.
 */
function asked(
  workspace: Workspace,
  user: User,
  body: Record<string, unknown>,
): { message: Message; room: Room; subscription: Subscription } {
  const message = workspace.messages.get(requireText(body, 'messageId'));
  if (!message) throw new CallError('error-message-not-found', 'The message does not exist');
  return { message, ...joinedRoom(workspace, user, message.rid) };
}
