import type { StreamMessage } from '@/client/types';
import type { InAppNotification } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { id } from '@/lib/shapes';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { roomsRequest } from '@/store/actions/rooms';

import { handlePayloadUserInteraction, type InteractionAnswer } from '../blocks';
import { isCurrent, type ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { type PrivateAnswer, storePrivateAnswer } from '../messages';
import { getHeardNow } from '../rooms/heardNow';
import { getHeardRooms } from '../rooms/heardRooms';
import { announce } from '../rooms/notifications';
import type { RoomPayload, SubscriptionPayload } from '../rooms/types';

type UserChange = { diff?: Record<string, unknown> };

export type UserStream = {
  /** How often the server began to tell: what happened before, or in between, was heard by nobody. */
  renewals: number;
  /** Settled once it has begun for the first time. */
  isHeard: Promise<void>;
};

function followOwnRecord({ diff = {} }: UserChange) {
  const { statusLivechat, 'settings.preferences.showMessageInMainThread': showMessageInMainThread } = diff;
  if (statusLivechat) store.dispatch(setUser({ statusLivechat: statusLivechat as string }));
  if (showMessageInMainThread !== undefined) {
    store.dispatch(setUser({ showMessageInMainThread: showMessageInMainThread as boolean }));
  }
}

function listen(context: ServerContext): UserStream {
  const stream: UserStream = { renewals: 0, isHeard: Promise.resolve() };
  const heard = getHeardRooms(context);

  function handle(event: string | undefined, args: unknown[]): unknown {
    switch (event) {
      case 'subscriptions-changed': {
        const [change, subscription] = args as [string, SubscriptionPayload];
        if (!id(subscription.rid)) return;
        if (change !== 'removed') return heard.note((news) => news.addSubscription(subscription));
        return heard.remove(subscription.rid);
      }
      case 'rooms-changed': {
        const [change, room] = args as [string, RoomPayload];
        return change === 'removed' || !id(room._id) ? undefined : heard.noteRoom(room);
      }
      case 'notification':
        return announce(context, args[0] as InAppNotification);
      case 'message':
        return storePrivateAnswer(context, args[0] as PrivateAnswer);
      case 'e2ekeyRequest': {
        const [rid, keyId] = args as [string, string];
        return getEncryption(context).provideRoomKeyToUser(keyId, rid);
      }
      case 'uiInteraction': {
        const { type, ...answer } = args[0] as InteractionAnswer;
        return handlePayloadUserInteraction(type, answer);
      }
      case 'userData':
        return followOwnRecord(args[0] as UserChange);
    }
  }

  context.client.onStreamData('stream-notify-user', async (message) => {
    const { msg, fields } = message as StreamMessage;
    if (msg === 'added' || !isCurrent(context)) return;
    try {
      await handle(fields?.eventName?.split('/')[1], fields?.args ?? []);
    } catch (error) {
      logError(error);
    }
  });
  // And not "connected", when the new connection does not tell of changes yet. What begins later ends with "back".
  for (const event of ['login', 'back']) context.client.onStreamData(event, () => void stream.renewals++);
  stream.isHeard = context.client.subscribeNotifyUser().then((subscriptions) => {
    stream.renewals++;
    getHeardNow(context).isTold = () => subscriptions.every((each) => each.isAnswered());
    // A load that is under way looks for it. What came since an earlier one was told by nobody.
    if (isCurrent(context)) store.dispatch(roomsRequest());
  }, logError);
  return stream;
}

/** Has the server tell what concerns the user, as long as the connection to it is kept. Started once, it goes on. */
export const startUserStream = oneFor(listen);
