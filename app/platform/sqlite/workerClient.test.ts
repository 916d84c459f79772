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
  expect(workers).toBe(3);
  expect(await run('sound')).toEqual([]);
});
