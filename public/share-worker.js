// Takes in what other apps share with this one: the browser brings it as a form. The items are parked where the share
// window finds them, and nothing else is done here. No page is cached.

/** The files that the app keeps: see `blobStore`. */
const openFiles = () =>
  new Promise((resolve, reject) => {
    const request = indexedDB.open('halvora-files', 1);
    request.onupgradeneeded = () => request.result.createObjectStore('files');
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

const run = (database, mode, act) =>
  new Promise((resolve, reject) => {
    const transaction = database.transaction('files', mode);
    const request = act(transaction.objectStore('files'));
    transaction.oncomplete = () => resolve(request.result);
    transaction.onerror = transaction.onabort = () => reject(transaction.error ?? request.error);
  });

async function park(request) {
  const id = `${Date.now()}-${crypto.randomUUID()}`;
  // Until the window finds them, no open page may take these files for left ones.
  await navigator.locks.request(`kept/${id}`, () => parkAs(id, request));
  return Response.redirect(`/share?items=${id}`, 303);
}

async function parkAs(id, request) {
  const form = await request.formData();
  const database = await openFiles();
  const parked = { texts: [], files: [], unreadable: [] };
  for (const value of form.values()) {
    if (typeof value === 'string') {
      // A form breaks lines in its own way.
      const text = value.replaceAll('\r\n', '\n');
      // The window shows the last one first, and the form begins with the title, which some apps repeat as the text.
      if (text && !parked.texts.includes(text)) parked.texts.unshift(text);
      continue;
    }
    // An empty file field of a form.
    if (!value.name && !value.size) continue;
    const path = `kept/${id}/${parked.files.length}`;
    const { name, size, type } = value;
    try {
      await run(database, 'readwrite', (store) => store.put(value, path));
      parked.files.push({ path, name, size, type: type || 'application/octet-stream' });
    } catch {
      parked.unreadable.push(name);
    }
  }
  const list = new File([JSON.stringify(parked)], 'items');
  await run(database, 'readwrite', (store) => store.put(list, `shared/${id}`));
  database.close();
}

self.addEventListener('install', () => self.skipWaiting());

self.addEventListener('fetch', (event) => {
  const { method, mode } = event.request;
  // The window's own calls pass by here too.
  if (method === 'POST' && mode === 'navigate') event.respondWith(park(event.request));
});
