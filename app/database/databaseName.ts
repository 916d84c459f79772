import { isOfficial } from '@/platform/buildSettings';

const ENDING = isOfficial ? '.db' : '-experimental.db';

export const SERVERS_DATABASE = `default${ENDING}`;

const BEGINNING = 'server-';

/**
 * Two addresses never share a file, be it for a scheme, a path or capital letters, which some systems don't tell apart
 * in file names.
 */
export const databaseName = (server: string) => {
  const safe = server.replace(
    /[^a-z0-9.-]/g,
    (char) => `_${char.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  return `${BEGINNING}${safe}${ENDING}`;
};

export const isServerDatabase = (name: string) => name.startsWith(BEGINNING);
