import { logError } from '@/lib/log';
import { store } from '@/store';
import { roomsRequest } from '@/store/actions/rooms';

import { tellLogin } from '../awaitLogin';
import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { startEncryption } from '../encryption/ownKeys';
import { sendUnfinished } from '../messages/unfinished';
import { loadServerData } from './loadServerData';

/**
 * The session stands on a connection that works: after a login, and whenever either was renewed. Nobody told of what changed
 * before, and what failed may succeed now. All that waits for the server hangs on this moment.
 */
export function catchUp(context: ServerContext) {
  startEncryption(context);
  // First, for the missed messages of the room that the user has open.
  tellLogin(context);
  void getEncryption(context).retryWaiting();
  store.dispatch(roomsRequest());
  loadServerData(context);
  sendUnfinished(context);
  // The server takes each new session for somebody who is there.
  if (store.getState().app.background) context.client.setUserPresenceAway().catch(logError);
}
