import { runInThisContext } from 'node:vm';

import { type Files, UNKNOWN_TYPE, UNNAMED } from '@/platform/files.types';

// Jest's own context holds the phone's forms, which need native code to be sent.
const { fetch, File, FormData, AbortController } = runInThisContext(
  '({ fetch, File, FormData, AbortController })',
) as typeof globalThis;

const kept = new Map<string, File>();
let count = 0;

/** Files in memory, uploaded by Node's means. A file's address is its content. */
export const files: Files = {
  async keep({ uri, name = UNNAMED, type = UNKNOWN_TYPE }) {
    const path = `kept/${++count}`;
    const file = new File([uri], name, { type });
    kept.set(path, file);
    return { path, name, type, size: file.size };
  },

  async remove(path) {
    kept.delete(path);
  },

  // All belong to the one page there is.
  async removeLeft() {},

  uri: (path) => (kept.has(path) ? `test:${path}` : ''),

  uploadsAtOnce: 1,

  upload({ url, headers, fields, path, onProgress }) {
    const controller = new AbortController();
    const form = new FormData();
    form.append('file', kept.get(path)!);
    for (const [name, value] of Object.entries(fields)) form.append(name, value);
    onProgress(512, 2048);
    const answer = fetch(url, { method: 'POST', headers, body: form, signal: controller.signal });
    return {
      done: answer.then(async (response) => ({ status: response.status, body: await response.text() })),
      cancel: () => controller.abort(),
    };
  },
};

/** No other app hands anything over here. */
export function endSharing() {}
