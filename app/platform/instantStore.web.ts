import type { InstantStore } from './instantStore.types';

// A page may be closed or loaded anew at any time, and waits for no other storage then.
export const instantStore: InstantStore = {
  set(key, value) {
    try {
      localStorage.setItem(key, value);
    } catch {
      // It is full or switched off.
    }
  },
  remove: (key) => localStorage.removeItem(key),
  find(prefix) {
    try {
      return Object.entries({ ...localStorage })
        .filter(([key]) => key.startsWith(prefix))
        .map(([key, value]) => ({ key, value }));
    } catch {
      return [];
    }
  },
  follow(prefix, onKept) {
    const hear = ({ key, newValue }: StorageEvent) => {
      if (newValue !== null && key?.startsWith(prefix)) onKept();
    };
    window.addEventListener('storage', hear);
    return () => window.removeEventListener('storage', hear);
  },
};
