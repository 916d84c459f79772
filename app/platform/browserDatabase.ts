// The browser's databases. Browsers close one where the user removes the site's data, and Safari closes all with its storage
// process, which may end with each stay in the background.

let frame: HTMLIFrameElement | undefined;

/** After such an end Safari refuses them to the same document for good, but not to a new one: an empty frame has that. */
const getFactory = () => frame?.contentWindow?.indexedDB ?? indexedDB;

const openIn = (factory: IDBFactory, name: string, stores: string[]) =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = factory.open(name, 1);
    request.onupgradeneeded = () => stores.forEach((store) => request.result.createObjectStore(store));
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

export async function openDatabase(name: string, stores: string[]): Promise<IDBDatabase> {
  const factory = getFactory();
  try {
    return await openIn(factory, name, stores);
  } catch (error) {
    if ((error as Error).name !== 'UnknownError') throw error;
    if (getFactory() === factory) {
      frame?.remove();
      frame = document.createElement('iframe');
      frame.hidden = true;
      document.body.append(frame);
    }
    return openIn(getFactory(), name, stores);
  }
}

/** The next use may be the first that tells. */
function isClosed(database: IDBDatabase) {
  try {
    database.transaction(database.objectStoreNames).abort();
    return false;
  } catch {
    return true;
  }
}

/** A database that is opened at its first use, and again once it was closed: the work that met this is done once more. */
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
