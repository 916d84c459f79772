import type { InstantStore } from './instantStore.types';

// A phone lets an app that is left finish what takes a moment.
export const instantStore: InstantStore = { set() {}, remove() {}, find: () => [], follow: () => () => {} };
