// A browser's files that the server keeps at another origin, which lets no page read them. The browser itself may still show
// them, by the address with the login in it.

import { guardLogin } from './guardLogin';

const addresses = new Map<string, string>();

/** Whether the server leads on to somewhere else for this file. */
async function isLedOn(address: string, signal: AbortSignal): Promise<boolean> {
  const answer = await fetch(address, { redirect: 'manual', cache: 'no-store', signal }).catch(() => {});
  return answer?.type === 'opaqueredirect';
}

export const mediaElsewhere = {
  /** Notes a file that the page failed to read, by its path, if that is the reason. */
  async note(path: string, address: string, signal: AbortSignal): Promise<boolean> {
    if (!(await isLedOn(address, signal)) || signal.aborted) return false;
    guardLogin();
    addresses.set(path, address);
    return true;
  },
  find: (path: string) => addresses.get(path),
  remove: (path: string) => void addresses.delete(path),
  clear: () => addresses.clear(),
};
