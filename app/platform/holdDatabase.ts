/** A browser may have closed it without a word yet, and tells only what is asked for next. */
function isClosed(database: IDBDatabase) {
  try {
    database.transaction(database.objectStoreNames).abort();
    return false;
  } catch {
    return true;
  }
}

/**
 * One of the browser's databases, opened at its first use and kept open. Browsers close it where the user removes the site's
 * data, and Safari with each end of its storage process, as in the background: then it is opened again, and the work that
 * met it is done once more.
 */
export function holdDatabase<Held extends { database: IDBDatabase }>(open: () => Promise<Held>) {
  let opened: Promise<Held> | undefined;

  function getHeld(): Promise<Held> {
    if (!opened) {
      const opening = open();
      opened = opening;
      opening.then(
        // Lets a later release change it while this page is open.
        ({ database }) => (database.onversionchange = () => database.close()),
        () => (opened = undefined),
      );
    }
    return opened;
  }

  return async function withHeld<T>(work: (held: Held) => Promise<T>): Promise<T> {
    const current = getHeld();
    const held = await current;
    try {
      return await work(held);
    } catch (error) {
      if (!isClosed(held.database)) throw error;
      if (opened === current) opened = undefined;
      return work(await getHeld());
    }
  };
}
