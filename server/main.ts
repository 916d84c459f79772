import { parseArgs } from 'node:util';
import { lt } from 'semver';

const OLDEST_NODE = '20.15.0';

async function main() {
  if (lt(process.versions.node, OLDEST_NODE)) {
    throw new Error(`Needs Node.js ${OLDEST_NODE} or newer, this is ${process.versions.node}`);
  }
  const { values } = parseArgs({
    options: {
      port: { type: 'string', default: process.env.PORT || '3000' },
      seed: { type: 'string', default: 'demo' },
      app: { type: 'string' },
      control: { type: 'boolean', default: false },
    },
  });
  const port = Number(values.port);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`"${values.port}" is no port number`);

  // Loaded only now, since an older Node.js could not read it.
  const { startServer } = await import('./index');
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
    process.once(signal, () => void stop().then(() => process.exit(0)));
  }
}

main().catch((error: Error) => {
  console.error(`Halvora server: ${error.message}`);
  process.exit(1);
});
