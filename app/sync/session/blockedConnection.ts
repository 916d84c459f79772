import { getServerInfo, type NewServer } from '@/client/serverCheck';
import { isLayoutHeld } from '@/lib/heldLayout';
import { logError } from '@/lib/log';
import { servesPage } from '@/platform/buildSettings';
import { system } from '@/platform/system';
import { store } from '@/store';
import { connectFailure } from '@/store/actions/connect';

import { isCurrent, type ServerContext } from '../context';

/** A single one may have failed in the moment before the server came back. */
const SURE_AFTER = 2;

/**
 * Notices where the server answers calls while no live connection opens, as behind a proxy that knows no sockets. A browser
 * also keeps a page from it that came from outside, once its server's name leads to an inner address, as in an office. A new
 * start helps there: a page that was connected takes it, unless something unfinished would be lost.
 */
export function watchForBlock(context: ServerContext, newServer: NewServer) {
  const { client, server } = context;
  let isOpen = false;
  let hasBeenOpen = false;
  let blocked = 0;

  async function check() {
    const { success } = await getServerInfo(newServer);
    if (isOpen || !isCurrent(context)) return;
    blocked = success ? blocked + 1 : 0;
    const isBlocked = blocked >= SURE_AFTER;
    store.dispatch(connectFailure(isBlocked));
    if (isBlocked && hasBeenOpen && servesPage(server) && !isLayoutHeld()) system.restartApp();
  }

  client.onStreamData('connected', () => {
    isOpen = hasBeenOpen = true;
    blocked = 0;
  });
  client.onStreamData('close', () => {
    const wasOpen = isOpen;
    isOpen = false;
    if (!wasOpen && isCurrent(context)) check().catch(logError);
  });
}
