import { spawn } from 'node:child_process';

const BUNDLER_PORT = process.env.BUNDLER_PORT ?? '8081';

/** Runs the bundler with hot reload, and the chat server in front of it, so that both share one address. */
const bundler = spawn(process.execPath, ['node_modules/expo/bin/cli', 'start', '--port', BUNDLER_PORT], {
  stdio: ['ignore', 'ignore', 'inherit'],
  env: { ...process.env, CI: '', EXPO_NO_TELEMETRY: '1', EXPO_OFFLINE: '1' },
});
bundler.on('exit', (code) => process.exit(code ?? 0));
process.on('exit', () => bundler.kill());

process.argv.push('--app', `http://localhost:${BUNDLER_PORT}`);
void import('../server/main');
