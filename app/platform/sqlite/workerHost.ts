import { inOrder } from '../inOrder';
import type { SqliteConnection } from './driver.types';
import type { Engine } from './engine';

/** What the page asks of the worker; `connection` is a number that the page chose. */
export type Request = { id: number; connection: number } & (
  | { type: 'open'; args: [name: string] }
  | { type: 'run'; args: Parameters<SqliteConnection['run']> }
  | { type: 'batch'; args: Parameters<SqliteConnection['batch']> }
);

export type Answer =
  | { id: number; value: unknown }
  | { id: number; error: { name: string; message: string } }
  | { connection: number; notice: unknown };

type Connection = { handle: number; channel: BroadcastChannel };

/** Answers a page's requests, one after the other. */
export function serve(loadEngine: () => Promise<Engine>, send: (answer: Answer) => void) {
  let loading: Promise<Engine> | undefined;
  const connections = new Map<number, Connection>();
  const runInOrder = inOrder();

  async function getEngine() {
    loading ??= loadEngine();
    try {
      return await loading;
    } catch (error) {
      loading = undefined;
      throw error;
    }
  }

  // Ahead of the first request, which tries again where this fails.
  getEngine().catch(() => {});

  async function answer(request: Request): Promise<unknown> {
    const engine = await getEngine();
    if (request.type === 'open') {
      const [name] = request.args;
      const handle = await engine.open(name);
      // A channel doesn't hear itself, only the other pages' channels of this name.
      const channel = new BroadcastChannel(`sqlite:${name}`);
      channel.onmessage = ({ data }) => send({ connection: request.connection, notice: data });
      connections.set(request.connection, { handle, channel });
      return undefined;
    }

    const { handle, channel } = connections.get(request.connection)!;
    if (request.type === 'run') return engine.run(handle, ...request.args);

    const [statements, options] = request.args;
    const isStored = await engine.batch(handle, statements, options);
    // From here and not from the page, which may be gone before it hears of the success.
    if (isStored && options?.notice !== undefined) channel.postMessage(options.notice);
    return isStored;
  }

  return (request: Request) =>
    runInOrder(async () => {
      try {
        send({ id: request.id, value: await answer(request) });
      } catch (error) {
        const { name, message } = error instanceof Error ? error : new Error(String(error));
        send({ id: request.id, error: { name, message } });
      }
    });
}
