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
  | {
      id: number;
      error: { name: string; message: string };
      /** The worker's last word: nothing of this request was stored, and none of the later ones has begun. */
      hasLostFiles?: boolean;
    }
  | { connection: number; notice: unknown };

type Connection = { handle: number; channel: BroadcastChannel };

/** Answers a page's requests, one after the other. */
export function serve(loadEngine: () => Promise<Engine>, send: (answer: Answer) => void) {
  let loading: Promise<Engine> | undefined;
  const names = new Map<number, string>();
  const connections = new Map<number, Connection>();
  const runInOrder = inOrder();
  let hasEnded = false;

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

  async function connect(engine: Engine, connection: number): Promise<Connection> {
    const name = names.get(connection)!;
    const handle = await engine.open(name);
    // A channel doesn't hear itself, only the other pages' channels of this name.
    const channel = new BroadcastChannel(`sqlite:${name}`);
    channel.onmessage = ({ data }) => send({ connection, notice: data });
    const file = { handle, channel };
    connections.set(connection, file);
    // A page that had the file open before heard nothing of the others meanwhile.
    send({ connection, notice: undefined });
    return file;
  }

  async function answer(engine: Engine, request: Request): Promise<unknown> {
    const { connection } = request;
    if (request.type === 'open') names.set(connection, ...request.args);
    // What another worker had open may fail to open again at first.
    const { handle, channel } = connections.get(connection) ?? (await connect(engine, connection));
    if (request.type === 'open') return undefined;
    if (request.type === 'run') return engine.run(handle, ...request.args);

    const [statements, options] = request.args;
    const isStored = await engine.batch(handle, statements, options);
    // From here and not from the page, which may be gone before it hears of the success.
    if (isStored && options?.notice !== undefined) channel.postMessage(options.notice);
    return isStored;
  }

  return (request: Request) =>
    runInOrder(async () => {
      if (hasEnded) return;
      const { id } = request;
      let engine: Engine | undefined;
      try {
        engine = await getEngine();
        send({ id, value: await answer(engine, request) });
      } catch (error) {
        const { name, message } = error instanceof Error ? error : new Error(String(error));
        hasEnded = !!engine?.hasLostFiles(error);
        send({ id, error: { name, message }, hasLostFiles: hasEnded });
      }
    });
}
