import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';

async function findFreePort() {
  const server = createServer().listen(0);
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}

/** Runs the bundler with hot reload, and the chat server in front of it, so that both share one address. */
async function main() {
  const port = await findFreePort();
  const bundler = spawn(process.execPath, ['node_modules/expo/bin/cli', 'start', '--port', `${port}`], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: {
      ...process.env,
      ...{ CI: '', EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1' },
      // Else it fetches a browser's worth of developer tools each time.
      EXPO_UNSTABLE_HEADLESS: '1',
    },
  });
  bundler.on('exit', (code) => {
    console.error('The bundler has ended, and so does this.');
    process.exit(code ?? 1);
  });
  process.on('exit', () => bundler.kill());
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => process.exit());

  console.log('Starting the bundler …');
  const address = `http://localhost:${port}`;
  const answers = () =>
    fetch(address).then(
      ({ ok }) => ok,
      () => false,
    );
  while (!(await answers())) await wait(200);

  process.argv.push('--app', address);
  await import('../server/main');
}

void main();
