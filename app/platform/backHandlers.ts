type Handler = () => boolean;

const handlers: Handler[] = [];
const listeners = new Set<() => void>();
const tell = () => listeners.forEach((listener) => listener());

/** Whatever in a page wants to be asked before "back" leads to another screen. */
export const backHandlers = {
  add(handler: Handler) {
    // Wrapped, so that the same function added twice is also removed one by one.
    const entry = () => handler();
    handlers.push(entry);
    tell();
    return {
      remove() {
        const index = handlers.indexOf(entry);
        if (index < 0) return;
        handlers.splice(index, 1);
        tell();
      },
    };
  },

  /** Asks the latest first, until one has dealt with the press. */
  press: () => [...handlers].reverse().some((handler) => handler()),

  count: () => handlers.length,
  onChange: (listener: () => void) => void listeners.add(listener),
};
