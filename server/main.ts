// First, since an older Node.js could not read the rest.
import '../scripts/checkNode';

import { parseArgs } from 'node:util';

import { startServer } from './index';

async function main() {
  // An option not listed here makes parseArgs throw, which ends in the catch below. An empty PORT
  // counts as unset and gives 3000.
  const { values } = parseArgs({
    options: {
      port: { type: 'string', default: process.env.PORT || '3000' },
      seed: { type: 'string', default: 'demo' },
      app: { type: 'string' },
      control: { type: 'boolean', default: false },
    },
  });
  const port = Number(values.port);
  // "abc" becomes NaN and fails, as do 80.5 and 65536, while 0 passes.
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`"${values.port}" is no port number`);

  // The number must follow the spread values, whose port is still a string.
  const { url, stop } = await startServer({
    ...values,
    port,
    // Off in a new workspace, it is on here to be tried.
    settings: { E2E_Enable: true },
    tell: console.log,
  });
  console.log(
    `Halvora: ${url}\n` +
      'Accounts: demo, second, admin, agent; password halvora-demo; mobile numbers 13800000001 to …04\n' +
      'Account with two-factor authentication: secure, code 654321',
  );
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    // Each handler works once, so a second signal of the same kind ends the process at once, even
    // if stopping hangs.
    process.once(signal, () => void stop().then(() => process.exit(0)));
  }
}

main().catch((error: Error) => {
  console.error(`Halvora server: ${error.message}`);
  process.exit(1);
});
