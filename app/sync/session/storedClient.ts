import { type ChatClient, createChatClient } from '@/client/ChatClient';
import type { NewServer } from '@/client/serverCheck';

/** For a few calls to a server that is not open, with a login that was stored. */
export function createStoredClient(
  { server, basicAuth }: NewServer,
  { id, token }: { id: string; token: string },
): ChatClient {
  const environment = { settings: () => ({}), version: () => null, user: () => ({}) };
  const client = createChatClient({ server, basicAuth, environment });
  client.takeLogin({ userId: id, authToken: token });
  return client;
}
