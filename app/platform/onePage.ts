import type { RunInOnePage } from './onePage.types';

export const runInOnePage: RunInOnePage = (_name, job) => job();
