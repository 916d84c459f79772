import type { ChatClient } from '@/client/ChatClient';
import type { ServerDatabase } from '@/database';

/** What work for one server needs; taken at its start and carried to its end. */
export type ServerContext = { server: string; client: ChatClient; database: ServerDatabase };

let current: ServerContext | undefined;

export const getContext = () => current;
export const isCurrent = (context: ServerContext) => context === current;
export const setContext = (context: ServerContext | undefined) => {
  current = context;
};
