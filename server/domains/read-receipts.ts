import { readableRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import type { Message, Subscription } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import type { Services } from './services';

export function addReadReceipts({ calls }: Services) {
  /** Who else has read a message, the first reader first. */
  calls.rest('GET chat.getMessageReadReceipts', ({ workspace, user, query }) => {
    const message = workspace.messages.get(query.get('messageId') ?? '');
    if (!message) throw new CallError('error-invalid-message', 'The message does not exist');
    readableRoom(workspace, user, message.rid);
    if (!workspace.settings.get('Message_Read_Receipt_Store_Users')?.value) return { receipts: [] };
    const receipts = audience(workspace, message).flatMap((reader) => {
      const ts = workspace.readings.firstSince(reader, message.ts);
      const { rid: roomId, u } = reader;
      return ts
        ? [{ _id: `${message._id}${u._id}`, messageId: message._id, roomId, userId: u._id, user: u, ts }]
        : [];
    });
    return { receipts: receipts.sort((a, b) => a.ts.getTime() - b.ts.getTime()) };
  });
}

/** Takes the marks off the messages that everybody has read by now. */
export function clearUnreadMarks({ news }: Services, workspace: Workspace, rid: string) {
  for (const message of workspace.messages.inRoom(rid)) {
    if (!message.unread || audience(workspace, message).some(({ ls }) => ls < message.ts)) continue;
    message.unread = false;
    news.message(message);
  }
}

/** Members besides the author who were there when it was written. */
const audience = ({ rooms }: Workspace, { rid, u, ts }: Message): Subscription[] =>
  rooms.subscriptionsIn(rid).filter((member) => member.u._id !== u._id && member.ts <= ts);
