import type { Database } from '@nozbe/watermelondb';

import type { ChatClient } from '@/client/ChatClient';

/** What work for one server needs; taken at its start and carried to its end. */
export type ServerContext = { server: string; client: ChatClient; database: Database };

let current: ServerContext | undefined;

export const getContext = () => current;
export const isCurrent = (context: ServerContext) => context === current;
export const setContext = (context: ServerContext | undefined) => {
  current = context;
};
