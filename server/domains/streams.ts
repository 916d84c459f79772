/*
 * Registers one publication for each stream in a table that says who may hear it. A subscription
 * is checked against that table first, then listens on the stream and passes each event on to its
 * session as a "changed" message. Room messages are fitted to the person receiving them on the
 * way.
 */
import { notAllowed } from '../calls/errors';
import type { SubscriptionCall } from '../calls/registry';
import type { Message } from '../workspace/types';
import type { Services } from './services';

const everyone = () => true;
const signedIn = ({ user }: SubscriptionCall) => user !== undefined;

/** Who may hear the events of each stream. Events of a user or a room begin with its id. */
const audiences: Record<string, (call: SubscriptionCall, subject: string) => boolean> = {
  'stream-notify-all': everyone,
  'stream-notify-logged': signedIn,
  'stream-roles': signedIn,
  'stream-livechat-inquiry-queue-observer': ({ user }) => user?.roles.includes('livechat-agent') ?? false,
  'stream-notify-user': ({ user }, subject) => user?._id === subject,
  'stream-notify-room': ({ workspace, user }, subject) => workspace.rooms.mayRead(subject, user),
  'stream-room-messages': ({ workspace, user }, subject) => workspace.rooms.mayRead(subject, user),
};

export function addStreams({ calls, streams }: Services) {
  for (const [stream, mayHear] of Object.entries(audiences)) {
    calls.publication(stream, (call, event) => {
      const eventName = String(event);
      // The subject is the part before the first slash: "abc/rooms-changed" gives "abc", and a
      // name without a slash is taken whole.
      const isAllowed = () => mayHear(call, eventName.split('/')[0] ?? '');
      // A refused subscription fails loudly, whereas an event refused later is dropped in silence.
      if (!isAllowed()) throw notAllowed();
      return streams.listen(stream, eventName, (args) => {
        // Asked again each time, since members may have been removed from the room.
        if (!isAllowed()) return;
        const fields = { eventName, args: personal(stream, call, args) };
        call.session.send({ msg: 'changed', collection: stream, id: 'id', fields });
      });
    });
  }
}

function personal(stream: string, { workspace, user }: SubscriptionCall, args: unknown[]): unknown[] {
  // Other streams, and listeners who aren't signed in, get the arguments unchanged.
  if (stream !== 'stream-room-messages' || !user) return args;
  return args.map((message) => workspace.messages.seenBy(user, message as Message));
}
