import { instantStore } from '@/platform/instantStore';

import type { ServerContext } from '../context';
import type { NewMessage } from './sendMessage';

// A message that was sent has left its field, but lies in the database only a moment later. Should the page end in between,
// the next one finds it here.

type Unstored = { person: string; at: number; message: NewMessage & { _id: string } };

const prefixOf = (server: string) => `unstored-message-${server}-`;

export function noteUnstored({ server, database }: ServerContext, message: Unstored['message']) {
  const { person } = database;
  const note = { person: person!, at: Date.now(), message } satisfies Unstored;
  if (person) instantStore.set(prefixOf(server) + message._id, JSON.stringify(note));
}

export const endNote = ({ server }: ServerContext, id: string) => instantStore.remove(prefixOf(server) + id);

/** What the user's ended pages didn't get to store, in the order in which it was written. */
export function findUnstored({ server, database }: ServerContext): Unstored['message'][] {
  return instantStore
    .find(prefixOf(server))
    .map(({ value }) => JSON.parse(value) as Unstored)
    .filter(({ person }) => person === database.person)
    .sort((a, b) => a.at - b.at)
    .map(({ message }) => message);
}

export const forgetUnstored = (server: string) =>
  instantStore.find(prefixOf(server)).forEach(({ key }) => instantStore.remove(key));
