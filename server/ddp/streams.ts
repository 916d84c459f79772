/**
 * Receives the arguments of one emitted event as a single array; it is called synchronously, in
 * the order of listening.
 */
type Listener = (args: unknown[]) => void;

/** Live events: whoever changes something emits, subscriptions listen. */
export class Streams {
  private listeners = new Map<string, Set<Listener>>();

  listen(stream: string, event: string, listener: Listener): () => void {
    const key = `${stream} ${event}`;
    const present = this.listeners.get(key) ?? new Set();
    this.listeners.set(key, present.add(listener));
    return () => {
      present.delete(listener);
      // A stop function may be called twice. By then the key can hold a newer set, which must
      // stay.
      if (present.size === 0 && this.listeners.get(key) === present) this.listeners.delete(key);
    };
  }

  emit(stream: string, event: string, ...args: unknown[]) {
    for (const listener of this.listeners.get(`${stream} ${event}`) ?? []) listener(args);
  }
}
