import type { ChatClient } from '@/client/ChatClient';
import type { ServerDatabase } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { setAlertOwner } from '@/platform/alert';
import { store } from '@/store';
import { clearActiveUsers } from '@/store/actions/activeUsers';
import { sessionLeft } from '@/store/actions/login';

/** What work for one server needs; taken at its start and carried to its end. */
export type ServerContext = { server: string; client: ChatClient; database: ServerDatabase };

let current: ServerContext | undefined;

export const getContext = () => current;
export const isCurrent = (context: ServerContext) => context === current;
export const setContext = (context: ServerContext | undefined) => {
  current = context;
  setAlertOwner(context);
};

/**
 * Takes the current server out of use, with all that it asked or told the user: none of it may act on the next one. Answers
 * what was at work for it.
 */
export function leaveContext(): ServerContext | undefined {
  const previous = current;
  if (!previous) return undefined;
  setContext(undefined);
  previous.client.stopAsking();
  AppEventEmitter.emit('SERVER_LEFT');
  store.dispatch(sessionLeft());
  // Another server may know somebody else by the same id.
  store.dispatch(clearActiveUsers());
  return previous;
}
