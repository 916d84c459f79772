/*
 * Runs scripts/dev.ts as a child process on a port of its own and gets through the app's first
 * steps at the address it prints.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';

import { test } from './fixtures';
import { accept } from './signIn';

test.describe('with hot reload', () => {
  test.use({
    baseURL: async ({}, use) => {
      const dev = spawn(process.execPath, ['--import', 'tsx', 'scripts/dev.ts'], {
        stdio: ['ignore', 'pipe', 'inherit'],
        env: { ...process.env, PORT: '0' },
      });
      // Other lines of output are skipped. The reader stays open while use() runs the test, and
      // break closes it afterwards.
      for await (const line of createInterface(dev.stdout)) {
        const url = line.match(/^Halvora: (.*)/)?.[1];
        if (!url) continue;
        await use(url);
        break;
      }
      dev.kill();
      // A process that has already ended emits no second exit, so waiting for one would hang.
      if (dev.exitCode === null) await once(dev, 'exit');
    },
  });

  test('the app opens', async ({ page }) => {
    // The first page waits for the whole app to be bundled.
    test.setTimeout(240_000);
    await accept(page);
  });
});
