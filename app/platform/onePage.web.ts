import type { RunInOnePage } from './onePage.types';

export const runInOnePage: RunInOnePage = (name, job) => navigator.locks.request(name, job) as never;
