import type { SqliteDriver, SqliteRow } from './driver.types';
import type { Answer, Request } from './workerHost';

/** The two ends of a worker differ between a browser and Node.js. */
export type WorkerPort = {
  post(request: Request): void;
  listen(onAnswer: (answer: Answer) => void, onError: (error: Error) => void): void;
};

type Question = Request extends infer One ? (One extends Request ? Omit<One, 'id'> : never) : never;
type Waiting = { resolve(value: unknown): void; reject(error: Error): void };

/** The page's side of a worker that runs SQLite. It is started with the first database, or ahead of that by `start`. */
export function createWorkerDriver(
  startWorker: () => WorkerPort,
): Pick<SqliteDriver, 'open'> & { start(): void } {
  let port: WorkerPort | undefined;
  let lastId = 0;
  const waiting = new Map<number, Waiting>();
  const noticeHandlers = new Map<number, (notice: unknown) => void>();

  function startPort(): WorkerPort {
    const started = startWorker();
    let hasAnswered = false;
    started.listen(
      (answer) => {
        hasAnswered = true;
        if ('notice' in answer) return noticeHandlers.get(answer.connection)?.(answer.notice);
        const { resolve, reject } = waiting.get(answer.id)!;
        waiting.delete(answer.id);
        if ('error' in answer) {
          reject(Object.assign(new Error(answer.error.message), { name: answer.error.name }));
        } else {
          resolve(answer.value);
        }
      },
      (error) => {
        // A worker that has answered once lives on after an error. One that hasn't could not be loaded.
        if (hasAnswered) return;
        port = undefined;
        for (const { reject } of waiting.values()) reject(error);
        waiting.clear();
      },
    );
    return started;
  }

  function ask(question: Question): Promise<unknown> {
    port ??= startPort();
    const id = ++lastId;
    return new Promise((resolve, reject) => {
      waiting.set(id, { resolve, reject });
      port!.post({ id, ...question });
    });
  }

  return {
    start() {
      port ??= startPort();
    },
    async open(name, onNotice) {
      const connection = ++lastId;
      if (onNotice) noticeHandlers.set(connection, onNotice);
      await ask({ type: 'open', connection, args: [name] });
      return {
        run: (...args) => ask({ type: 'run', connection, args }) as Promise<SqliteRow[]>,
        batch: (...args) => ask({ type: 'batch', connection, args }) as Promise<boolean>,
      };
    },
  };
}
