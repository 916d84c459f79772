import type { SqliteDriver, SqliteRow } from './driver.types';
import type { Answer, Request } from './workerHost';

/** The two ends of a worker differ between a browser and Node.js. */
export type WorkerPort = {
  post(request: Request): void;
  listen(onAnswer: (answer: Answer) => void, onError: (error: Error) => void): void;
  end(): void;
};

type Question = Request extends infer One ? (One extends Request ? Omit<One, 'id'> : never) : never;
type Waiting = {
  question: Question;
  losses: number;
  resolve(value: unknown): void;
  reject(error: Error): void;
};
type OpenFile = { name: string; onNotice?: (notice?: unknown) => void };

type WorkerDriver = Pick<SqliteDriver, 'open'> & {
  start(): void;
  /** Gives back all files at once, whatever is being done with them. What is asked for waits from now on. */
  pause(): void;
  goOn(): void;
};

/** What the files are lost with so often may be the reason for it. */
const MOST_LOSSES = 3;

/**
 * The page's side of a worker that runs SQLite. It is started with the first database, or ahead of that by `start`. Where it
 * loses its files another one takes its place, opens them again and does what was left undone.
 */
export function createWorkerDriver(startWorker: () => WorkerPort): WorkerDriver {
  let port: WorkerPort | undefined;
  let isPaused = false;
  let lastId = 0;
  const waiting = new Map<number, Waiting>();
  const files = new Map<number, OpenFile>();

  /** Nobody waits for files that are opened again. */
  function settle(id: number, tell: (request: Waiting) => void) {
    const request = waiting.get(id);
    waiting.delete(id);
    if (request) tell(request);
  }

  function end(error: Error) {
    port?.end();
    port = undefined;
    for (const { reject } of waiting.values()) reject(error);
    waiting.clear();
  }

  function recover(error: Error) {
    // The last word of a worker that was ended since.
    if (!port) return;
    const [first] = waiting.values();
    if (!first || ++first.losses === MOST_LOSSES) return end(error);
    port.end();
    start();
  }

  function start() {
    const started = startWorker();
    port = started;
    let hasAnswered = false;
    started.listen(
      (answer) => {
        hasAnswered = true;
        if ('notice' in answer) return files.get(answer.connection)?.onNotice?.(answer.notice);
        if ('error' in answer) {
          const error = Object.assign(new Error(answer.error.message), { name: answer.error.name });
          if (answer.hasLostFiles) recover(error);
          else settle(answer.id, ({ reject }) => reject(error));
        } else {
          settle(answer.id, ({ resolve }) => resolve(answer.value));
        }
      },
      (error) => {
        // A worker that has answered once lives on after an error. One that hasn't could not be loaded.
        if (!hasAnswered) end(error);
      },
    );
    for (const [connection, { name }] of files) {
      started.post({ id: ++lastId, type: 'open', connection, args: [name] });
    }
    for (const [id, { question }] of waiting) started.post({ id, ...question });
  }

  function ask(question: Question): Promise<unknown> {
    const id = ++lastId;
    return new Promise((resolve, reject) => {
      waiting.set(id, { question, losses: 0, resolve, reject });
      if (port) port.post({ id, ...question });
      else if (!isPaused) start();
    });
  }

  return {
    start() {
      if (!port) start();
    },
    pause() {
      isPaused = true;
      port?.end();
      port = undefined;
    },
    goOn() {
      if (isPaused) start();
      isPaused = false;
    },
    async open(name, onNotice) {
      const connection = ++lastId;
      await ask({ type: 'open', connection, args: [name] });
      files.set(connection, { name, onNotice });
      return {
        run: (...args) => ask({ type: 'run', connection, args }) as Promise<SqliteRow[]>,
        batch: (...args) => ask({ type: 'batch', connection, args }) as Promise<boolean>,
      };
    },
  };
}
