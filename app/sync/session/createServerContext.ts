import { createChatClient } from '@/client/ChatClient';
import { getDatabase } from '@/database';
import { store } from '@/store';
import { getUserSelector, getVersionSelector } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';

/** A server's client and database. The client learns of the store's user and settings only while these are the server's. */
export function createServerContext(
  server: string,
  basicAuth: string | null | undefined,
  onConnected?: () => void,
): ServerContext {
  const whileCurrent = <Answer>(answer: () => Answer, otherwise: Answer) =>
    isCurrent(context) ? answer() : otherwise;
  const client = createChatClient({
    server,
    basicAuth,
    environment: {
      settings: () => whileCurrent(() => store.getState().settings, {}),
      version: () => whileCurrent(() => getVersionSelector(store.getState()), null),
      user: () => whileCurrent(() => getUserSelector(store.getState()), {}),
    },
    onConnected,
  });
  const context: ServerContext = { server, client, database: getDatabase(server) };
  return context;
}
