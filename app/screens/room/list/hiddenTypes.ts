import { expandHidden } from '@/sync/settings/serverSettings';

const readList = (types: unknown): string[] | undefined =>
  Array.isArray(types) && types.length > 0 ? types : undefined;

/** The types of system messages that a room leaves out: those chosen for it, else those of the whole server. */
export const findHiddenTypes = (ofRoom: unknown, ofServer: unknown): string[] =>
  expandHidden(readList(ofRoom) ?? readList(ofServer) ?? []);
