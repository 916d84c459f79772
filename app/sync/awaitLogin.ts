import { AppEventEmitter } from '@/lib/appEvents';
import { store } from '@/store';

/** On a slow line, and no longer where there is none. */
const LONGEST_LOGIN = 10_000;

/**
 * Right after the start the login is still on its way: the server answers nothing before. With it come what was written
 * in the meantime, and the keys of encrypted rooms.
 */
export async function awaitLogin() {
  const { isAuthenticated, user } = store.getState().login;
  if (isAuthenticated || !user.token) return;
  await new Promise<void>((resolve) => {
    const stop = () => {
      clearTimeout(limit);
      AppEventEmitter.off('LOGGED_IN', stop);
      resolve();
    };
    const limit = setTimeout(stop, LONGEST_LOGIN);
    AppEventEmitter.on('LOGGED_IN', stop);
  });
}
