import { instantStore } from '@/platform/instantStore';

import type { ServerContext } from '../context';

// What was written lies in the database only a moment later. Should the page end in between, the next one finds it here.

type Note<Written> = {
  /** Absent in notes of earlier releases. */ server?: string;
  person: string;
  at: number;
  written: Written;
};

const PREFIX = 'unstored-';
const prefixOf = (server: string) => `${PREFIX}${server}-`;

/** One that can't be read must not keep the others from being found. */
function read<Written>(value: string): Note<Written> | null {
  try {
    return JSON.parse(value);
  } catch {
    return null;
  }
}

/** Notes what was written until `endNote` is called with the same name. */
export function noteInstantly({ server, database }: ServerContext, name: string, written: unknown) {
  const { person } = database;
  const note = { server, person: person!, at: Date.now(), written } satisfies Note<unknown>;
  if (person) instantStore.set(prefixOf(server) + name, JSON.stringify(note));
}

/** Hears when another page notes something. Answers how to stop. */
export const onNoteElsewhere = ({ server }: ServerContext, onNote: () => void) =>
  instantStore.follow(prefixOf(server), onNote);

export const endNote = ({ server }: ServerContext, name: string) =>
  instantStore.remove(prefixOf(server) + name);

/** The notes under names with this beginning. Another server's address may go on where this one ends. */
const find = <Written>(server: string, beginning = '') =>
  instantStore.find(prefixOf(server) + beginning).flatMap(({ key, value }) => {
    const note = read<Written>(value);
    return (note?.server ?? server) === server ? [{ key, note }] : [];
  });

/** What the user's ended pages didn't get to store under names with this beginning, in the order in which it was written. */
export function findNotes<Written>({ server, database }: ServerContext, beginning: string): Written[] {
  return find<Written>(server, beginning)
    .flatMap(({ note }) => note ?? [])
    .filter(({ person }) => person === database.person)
    .sort((a, b) => a.at - b.at)
    .map(({ written }) => written);
}

/** What is noted of anybody, on any server. */
export const findAllNotes = () =>
  instantStore.find(PREFIX).flatMap(({ value }) => read<unknown>(value)?.written ?? []);

/** Removes what pages left, save for what this person wrote. */
export function forgetNotes(server: string, person?: string) {
  for (const { key, note } of find(server)) if (!note || note.person !== person) instantStore.remove(key);
}
