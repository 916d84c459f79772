/*
 * Keeps files in the browser's blob store and uploads them from there. Each load of the page makes
 * up one folder, holds it by a lock and numbers its files inside, so that pages open side by side
 * can tell each other's files from left ones. An upload needs only the path: the file is loaded
 * again, put in a form and sent.
 */
import { blobStore } from './blobStore';
import { type Files, UNKNOWN_TYPE, UNNAMED } from './files.types';
import { heldFiles } from './heldFiles';
import { mediaElsewhere } from './mediaElsewhere';

const random = crypto.getRandomValues(new Uint32Array(4));
const folder = heldFiles.ROOT + Array.from(random, (part) => part.toString(36)).join('');
let count = 0;

export const files: Files = {
  async keep({ uri, content, name, type, width, height }) {
    const blob = content ?? (await (await fetch(uri)).blob());
    const file = new File([blob], name || (blob instanceof File && blob.name) || UNNAMED, {
      type: type || blob.type || UNKNOWN_TYPE,
    });
    const path = `${folder}/${++count}`;
    // The lock comes before the content. Saved first, the file would lie for a moment in a folder
    // that nobody holds, and another page's `removeLeft` could take it for a left one.
    await heldFiles.hold(path);
    await blobStore.save(path, file);
    return { path, name: file.name, type: file.type, size: file.size, width, height };
  },

  remove: (path) => blobStore.remove(path),

  async removeLeft(findUsed) {
    // The paths are listed before the locks are queried. The other way round, a page that began in
    // between would have its files listed but its lock missed.
    const left = await heldFiles.findLeft(await blobStore.list(heldFiles.ROOT));
    if (!left.length) return;
    const used = new Set(await findUsed());
    await Promise.all(left.filter((path) => !used.has(path)).map(blobStore.remove));
  },

  uri: (path) => mediaElsewhere.find(path) ?? blobStore.uri(path),

  uploadsAtOnce: 1,

  upload({ url, headers, fields, path, type, onProgress }) {
    // `fetch` tells nothing about how much was sent.
    const request = new XMLHttpRequest();
    // Aborting fires no event while the file is still being loaded, as nothing was sent yet. So
    // `send` looks at this flag before it opens the request, and `fail` picks its message by it.
    let isCancelled = false;

    async function send() {
      const file = await blobStore.load(path);
      if (!file) throw new Error('The file is gone');
      const form = new FormData();
      form.append('file', new File([file], file.name, { type }));
      for (const [field, value] of Object.entries(fields)) form.append(field, value);

      return new Promise<{ status: number; body: string }>((resolve, reject) => {
        const fail = () => reject(new Error(isCancelled ? 'Aborted' : 'Network request failed'));
        if (isCancelled) {
          fail();
          return;
        }
        request.open('POST', url);
        for (const [header, value] of Object.entries(headers)) request.setRequestHeader(header, value);
        request.upload.onprogress = ({ loaded, total }) => onProgress(loaded, total);
        request.onload = () => {
          // A redirected upload arrives without its form: the answer is that of another page.
          if (request.responseURL && request.responseURL !== new URL(url).href) fail();
          else resolve({ status: request.status, body: request.responseText });
        };
        request.onerror = request.onabort = request.ontimeout = fail;
        request.send(form);
      });
    }

    return {
      done: send(),
      cancel() {
        isCancelled = true;
        request.abort();
      },
    };
  },
};
