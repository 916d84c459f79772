import type { BeginApp, RunInOnePage } from './onePage.types';

// The browser knows by itself which pages are alive.
export const runInOnePage: RunInOnePage = (name, job) =>
  navigator.locks.request(name, () => job(() => {})) as never;

export const beginApp: BeginApp = () => {};
