type Key = 'back' | 'escape';
type Handler = (key: Key) => boolean;

/** A whole screen is a step of its own, which "back" takes without being told; only Escape has to ask it. */
type Entry = { handler: Handler; isScreen: boolean };

let entries: Entry[] = [];
const listeners = new Set<() => void>();
const tell = () => listeners.forEach((listener) => listener());

/** Whatever in a page wants to be asked before "back" leads to another screen. */
export const backHandlers = {
  add(handler: Handler, isScreen = false) {
    const entry = { handler, isScreen };
    entries = [...entries, entry];
    tell();
    return {
      remove() {
        entries = entries.filter((other) => other !== entry);
        tell();
      },
    };
  },

  /** Asks the latest first, until one has dealt with the press. */
  press: (key: Key) =>
    entries
      .filter(({ isScreen }) => key === 'escape' || !isScreen)
      .reverse()
      .some(({ handler }) => handler(key)),

  count: () => entries.filter(({ isScreen }) => !isScreen).length,
  onChange: (listener: () => void) => void listeners.add(listener),
};
