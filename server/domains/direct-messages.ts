/*
 * Answers im.create by turning the names in the body into users, adding the caller and asking for
 * the direct room of these people, which is created only if there is none. The open flags are set
 * before anything is announced, so that clients get subscriptions in their final state.
 */
import { CallError, notAllowed } from '../calls/errors';
import type { Services } from './services';

export function addDirectMessages({ calls, news }: Services) {
  /** Opens the conversation that these people have, or begins one. */
  calls.rest('POST im.create', ({ workspace, user, body }) => {
    const { users, rooms, settings } = workspace;
    if (!workspace.permissions.allows('create-d', user)) throw notAllowed();
    const names = String(body.usernames ?? body.username ?? '')
      .split(',')
      .map((name) => name.trim())
      .filter(Boolean);
    const others = names.map((name) => users.named(name));
    // One unknown name fails the whole call, and so does a list like " , ", which is empty after
    // trimming.
    if (others.length === 0 || others.includes(undefined)) {
      throw new CallError('error-invalid-user', 'There is no such user');
    }
    // The caller comes first and counts towards the limit below; naming oneself adds nobody.
    const people = [...new Set([user, ...others.flatMap((other) => other ?? [])])];
    if (people.length > Number(settings.get('DirectMesssage_maxUsers')?.value)) {
      throw new CallError('error-direct-message-max-user-exceeded', 'Too many people for direct messages');
    }

    const present = rooms.findDirect(people);
    const room = present ?? rooms.createDirect(people);
    for (const subscription of rooms.subscriptionsIn(room._id)) {
      const isOwn = subscription.u._id === user._id;
      // The others see a new conversation only once something is said in it.
      if (isOwn) subscription.open = true;
      else if (!present) subscription.open = false;
      if (isOwn || !present) news.subscription(subscription, present ? 'updated' : 'inserted');
    }
    if (!present) news.room(workspace, room, 'inserted');
    return { room: { ...room, rid: room._id } };
  });
}
