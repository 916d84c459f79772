import { spawn } from 'node:child_process';

const BUNDLER_PORT = process.env.BUNDLER_PORT ?? '8081';

/** Runs the bundler with hot reload, and the chat server in front of it, so that both share one address. */
const processes = [
  spawn('npx', ['expo', 'start', '--port', BUNDLER_PORT], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, CI: '', BROWSER: 'none', EXPO_NO_TELEMETRY: '1' },
  }),
  spawn(
    'npx',
    ['tsx', 'server/main.ts', '--app', `http://localhost:${BUNDLER_PORT}`, ...process.argv.slice(2)],
    { stdio: 'inherit' },
  ),
];

// One without the other is of no use.
for (const child of processes) {
  child.on('exit', (code) => {
    for (const other of processes) other.kill();
    process.exitCode ||= code ?? 0;
  });
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => processes.forEach((child) => child.kill(signal)));
}
