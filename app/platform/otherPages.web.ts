import { instantStore } from './instantStore';
import type { OtherPages } from './otherPages.types';

/** A page that crashes says nothing more: the user counts as there only for as long as it goes on telling. */
const PAUSE = 5000;

const keyOf = (name: string) => `user-in-${name}`;

export const otherPages: OtherPages = {
  enter(name) {
    const tell = () => instantStore.set(keyOf(name), String(Date.now()));
    tell();
    const timer = setInterval(tell, PAUSE);
    return () => {
      clearInterval(timer);
      tell();
    };
  },

  // At once, and also in a page that the browser had put to sleep: no message would have reached it yet.
  lastSeen(name) {
    try {
      return Number(localStorage.getItem(keyOf(name)));
    } catch {
      // It is switched off.
      return 0;
    }
  },
};
