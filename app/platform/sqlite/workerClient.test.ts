/*
 * Drives the page's side with pretend workers that note or answer each request a microtask later.
 * Requests outlive their worker, by lost files or by a pause. What counts is how many workers
 * start and what they are asked.
 */
import { createWorkerDriver } from './workerClient';
import type { Answer, Request } from './workerHost';

test('a request that keeps losing the files fails in the end, and holds up no later one', async () => {
  let workers = 0;
  const driver = createWorkerDriver(() => {
    workers++;
    let tell: (answer: Answer) => void;
    return {
      async post({ id, type, args }: Request) {
        await null;
        if (type !== 'run') tell({ id, value: undefined });
        else if (args[0] === 'sound') tell({ id, value: [] });
        else tell({ id, error: { name: 'Error', message: 'disk I/O error' }, hasLostFiles: true });
      },
      listen: (onAnswer) => (tell = onAnswer),
      end() {},
    };
  });
  const { run } = await driver.open('notes.db');
  await expect(run('fatal')).rejects.toThrow('disk I/O error');
  // Losses 1 and 2 each start another worker, which gets `fatal` again; the third rejects it.
  // `sound` then starts a fourth.
  expect(workers).toBe(3);
  expect(await run('sound')).toEqual([]);
});

test('what a page asks for as it is left is done when its user is back, by the next worker', async () => {
  const asked: string[][] = [];
  const driver = createWorkerDriver(() => {
    let tell: (answer: Answer) => void;
    const mine: string[] = [];
    asked.push(mine);
    return {
      async post({ id, ...question }: Request) {
        await null;
        const what = question.type === 'run' ? question.args[0] : question.type;
        mine.push(what);
        if (what !== 'slow' || asked.length > 1) tell({ id, value: [] });
      },
      listen: (onAnswer) => (tell = onAnswer),
      end() {},
    };
  });
  const { run } = await driver.open('notes.db');
  const first = run('slow');
  // Lets the first worker note `slow` before the pause ends it.
  await null;
  driver.pause();
  const second = run('late');
  driver.goOn();
  // The pause is over by now: starting once more would add a third list to `asked`.
  driver.goOn();
  await Promise.all([first, second]);
  expect(asked).toEqual([
    ['open', 'slow'],
    ['open', 'slow', 'late'],
  ]);
});
