import { AppEventEmitter } from '@/lib/appEvents';
import { Cancelled } from '@/lib/cancelled';
import { store } from '@/store';

import { isCurrent, type ServerContext } from './context';

/** After which it shows whether there is a connection to hope for. */
const PATIENCE = 10_000;

/** On a slow line. */
const LONGEST_LOGIN = 60_000;

/** In which the session has stood since their server was opened. */
const entered = new WeakSet<ServerContext>();

/** To be called when the session stands, for the first time or again. */
export function tellLogin(context: ServerContext) {
  entered.add(context);
  AppEventEmitter.emit('LOGGED_IN');
}

/** Ends with the login at the current server, or when the user leaves that. */
async function untilTold() {
  const end = Date.now() + LONGEST_LOGIN;
  await new Promise<void>((resolve) => {
    const stop = () => {
      clearTimeout(limit);
      AppEventEmitter.off('LOGGED_IN', stop);
      AppEventEmitter.off('SERVER_LEFT', stop);
      resolve();
    };
    const look = () => {
      const { connected, connecting } = store.getState().meteor;
      if ((connected || connecting) && Date.now() < end) limit = setTimeout(look, PATIENCE);
      else stop();
    };
    let limit = setTimeout(look, PATIENCE);
    AppEventEmitter.on('LOGGED_IN', stop);
    AppEventEmitter.on('SERVER_LEFT', stop);
  });
}

/**
 * Right after the start the login is still on its way: the server answers nothing before. With it come what was written
 * in the meantime, and the keys of encrypted rooms. Rejects where the user leaves the server before: another one's login
 * lets nobody in here.
 */
export async function awaitLogin(context: ServerContext) {
  if (isCurrent(context)) {
    const { isAuthenticated, user } = store.getState().login;
    if (!isAuthenticated && user.token) await untilTold();
  }
  if (!isCurrent(context) && !entered.has(context)) throw new Cancelled();
}
