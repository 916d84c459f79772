type Handler = () => boolean;
type Entry = { handler: Handler; onlyEscape: boolean };

let entries: Entry[] = [];
const listeners = new Set<() => void>();
const tell = () => listeners.forEach((listener) => listener());

/** Whatever in a page wants to be asked before "back" or Escape leads to another screen. */
export const backHandlers = {
  /** With `onlyEscape` it hears the key alone: "back" has its own way out of there. */
  add(handler: Handler, { onlyEscape = false } = {}) {
    const entry = { handler, onlyEscape };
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
  press: (key: 'back' | 'Escape') =>
    [...entries].reverse().some(({ handler, onlyEscape }) => (key === 'Escape' || !onlyEscape) && handler()),

  /** How many steps "back" has among them. */
  count: () => entries.filter(({ onlyEscape }) => !onlyEscape).length,
  onChange: (listener: () => void) => void listeners.add(listener),
};
