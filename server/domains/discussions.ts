/*
 * Answers rooms.createDiscussion, with or without a message to start from. The checks on the
 * parent room and the message come first, and a message that has a discussion already leads the
 * caller into that one. Otherwise a room is opened, and posts then announce it in the parent and
 * fill it.
 */
import { joinedRoom } from '../calls/access';
import { CallError, notAllowed } from '../calls/errors';
import { requireText } from '../calls/params';
import { withCode } from '../calls/second-factor';
import { beginMembership } from '../live/joining';
import { post } from '../live/posting';
import { openRoom } from '../live/room-changes';
import { randomId } from '../workspace/ids';
import type { Message, Room } from '../workspace/types';
import { usersIn } from './creating-rooms';
import { requireWritable } from './messages';
import type { Services } from './services';

/** Rooms that grow out of another one, and as a rule out of a message in it. */
export function addDiscussions(services: Services) {
  services.calls.rest(
    'POST rooms.createDiscussion',
    withCode(({ workspace, user, body }) => {
      const { rooms, messages, users, permissions } = workspace;
      const { room: parent, subscription } = joinedRoom(workspace, user, body.prid);
      if (!permissions.allows('start-discussion', user, subscription)) throw notAllowed();
      if (parent.prid) throw new CallError('error-nested-discussion', 'Cannot create nested discussions');
      requireWritable(workspace, parent, subscription, parent.encrypted);
      const fname = requireText(body, 't_name').trim();
      if (!fname) throw new CallError('error-invalid-params', 'The discussion needs a name');

      const subject = body.pmid ? messages.get(String(body.pmid)) : undefined;
      const home = subject && rooms.get(subject.rid);
      // The parent has no prid here, so a message counts as its own if it is in the parent itself
      // or in one of the parent's discussions. A pmid that finds no message gives undefined on the
      // left and is refused too.
      if (body.pmid && (home?.prid ?? home?._id) !== parent._id) {
        throw new CallError('error-invalid-arguments', 'The message belongs to another room');
      }
      // A message has one discussion: a second request joins it, and its name, users and reply are
      // ignored.
      const present = subject && rooms.all().find(({ pmid }) => pmid === subject._id);
      if (present) {
        beginMembership(services, workspace, present, user);
        return { discussion: withRid(present) };
      }

      const writer = subject && users.get(subject.u._id);
      const invited = [...(writer ? [writer] : []), ...usersIn(workspace, body.users)];
      // Only a public parent gives a public discussion; private and direct ones give a private
      // room. The random name keeps the room apart from others with the same title, which is in
      // fname.
      const discussion = openRoom(services, workspace, user, invited, {
        t: parent.t === 'c' ? 'c' : 'p',
        name: randomId(),
        fname,
        prid: parent._id,
        ...(parent.t !== 'd' && { topic: parent.fname ?? parent.name }),
        ...(subject && { pmid: subject._id, description: subject.msg }),
        ...(body.encrypted === true && parent.t !== 'c' && { encrypted: true }),
      });
      // This needs the new room's id, so the room is opened first. The quote goes before the
      // reply, which answers it.
      post(services, workspace, parent, user, { t: 'discussion-created', msg: fname, drid: discussion._id });
      if (subject) post(services, workspace, discussion, user, { msg: '', attachments: [quote(subject)] });
      if (body.reply) post(services, workspace, discussion, user, { msg: String(body.reply) });
      return { discussion: withRid(discussion) };
    }),
  );
}

const withRid = (room: Room) => ({ ...room, rid: room._id });

const quote = ({ msg, u, ts, attachments }: Message) => ({
  text: msg,
  author_name: u.name,
  author_icon: `/avatar/${encodeURIComponent(u.username)}`,
  ts,
  attachments,
});
