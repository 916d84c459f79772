/*
 * Plays the native side of uploads and downloads with Node's own fetch, while the phone object
 * says whether there is a network. An upload takes two calls on one object: create puts an
 * AbortController on it, and start and cancel then share that controller. A download is a single
 * call, and its optional id is the one handle by which it can be cancelled. Checks of the file and
 * the network come before the request, and what an upload leaves in the phone's lists is what the
 * tests read afterwards.
 */
import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';

import { checkForJava, toPath, toUri } from './fileAddress';
import type { Foreign, Phone } from './phone';

type NativeFile = { native: { uri: string } };

/** Headers and fields reach the native half only as texts. */
export function checkValues(phone: Phone, name: string, values: [string, unknown][]) {
  for (const [key, value] of values)
    if (typeof value !== 'string') phone.refuse(`${name}: "${key}" is ${typeof value}`);
}

export const createUploadClass = (phone: Phone) => ({
  create: (object: Foreign) => {
    object.native = new AbortController();
  },
  start: async (
    { native: task }: { native: AbortController },
    url: string,
    file: NativeFile,
    { headers, parameters, fieldName, mimeType }: Foreign,
  ) => {
    const fail = (reason: unknown) => new Error(`Unable to upload a file: ${reason}`);
    checkValues(phone, 'Upload, headers', Object.entries(headers ?? {}));
    checkValues(phone, 'Upload, parameters', Object.entries(parameters ?? {}));
    const source = toPath(file.native.uri);
    // The file is looked for before the network, so a missing one is reported as missing even on a
    // phone that is offline.
    if (!fs.existsSync(source)) throw fail('File does not exist');
    if (phone.isOffline) throw fail('No network');
    const form = new FormData();
    for (const [name, value] of Object.entries<string>(parameters ?? {})) form.append(name, value);
    form.append(fieldName, new Blob([fs.readFileSync(source)], { type: mimeType }), path.basename(source));
    // iOS sends what it has written to a file, and only the app that began it removes that.
    const body = phone.platform === 'ios' && path.join(phone.storage.folder, 'cache/uploads', randomUUID());
    // On Android this is false, and no copy is made or removed.
    if (body) {
      fs.mkdirSync(path.dirname(body), { recursive: true });
      fs.copyFileSync(source, body);
    }
    // Noted after the checks and before the reply: an upload that fails or is cancelled on its way
    // stays in both lists, one refused above never enters them.
    phone.requests.push(`POST ${url}`);
    phone.uploaded.push(mimeType);
    phone.uploads.add(task);
    try {
      const options = { method: 'POST', headers: { ...headers }, body: form, signal: task.signal };
      const reply = await fetch(url, options);
      // A status such as 503 is a normal result here, not an error. The text is awaited inside the
      // try, so that a cancel while it is read also ends in the catch.
      return { status: reply.status, body: await reply.text(), headers: Object.fromEntries(reply.headers) };
    } catch (error) {
      throw fail(error);
    } finally {
      phone.uploads.delete(task);
      // If the phone was closed during the upload, the copy stays, and a later start finds it in
      // cache/uploads.
      if (body && !phone.isClosed) fs.rmSync(body);
    }
  },
  cancel: ({ native: task }: { native: AbortController }) => task.abort(),
});

type DownloadOptions = { headers?: Record<string, string>; idempotent?: boolean };

/** Which both systems tell apart by their words, and Android by the address too. */
export function createDownloads(phone: Phone) {
  const isAndroid = phone.platform === 'android';
  const running = new Map<string, AbortController>();
  const fail = (reason: unknown) => new Error(`Unable to download a file: ${reason}`);
  return {
    downloadFileAsync: async (
      url: string,
      target: NativeFile,
      { headers, idempotent }: DownloadOptions = {},
      id?: string,
    ) => {
      const file = toPath(target.native.uri);
      if (isAndroid) checkForJava(url);
      if (phone.isOffline) throw fail('No network');
      const task = new AbortController();
      if (id) running.set(id, task);
      try {
        const response = await fetch(url, { headers: { ...headers }, signal: task.signal });
        if (!response.ok) throw fail(`response has status${isAndroid ? ':' : ''} ${response.status}`);
        // The answer comes first: an existing target fails after the request was made, and with
        // idempotent it is overwritten.
        if (fs.existsSync(file) && !idempotent) throw new Error('Destination already exists');
        fs.writeFileSync(file, Buffer.from(await response.arrayBuffer()));
        const uri = toUri(file);
        return isAndroid ? uri.replace('file://', 'file:') : uri;
      } finally {
        if (id) running.delete(id);
      }
    },
    // An id that is unknown or already done is ignored.
    cancelDownloadAsync: (id: string) => running.get(id)?.abort(),
  };
}
