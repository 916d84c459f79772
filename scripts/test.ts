import { spawn } from 'node:child_process';

import { requireChromium } from './chromium';

type Check = { name: string; command: string };
type Result = { name: string; passed: boolean; output: string };

/** Of a failed check's output, what stands again at the end: there it is found without scrolling. */
const LAST_LINES = 40;

const TYPES = 'node node_modules/typescript7/bin/tsc --noEmit -p';

/** Checks of one group run side by side; a group starts when the one before it has ended. */
const GROUPS: Check[][] = [
  [
    { name: 'types, phone', command: `${TYPES} tsconfig.json` },
    { name: 'types, browser', command: `${TYPES} tsconfig.web.json` },
    { name: 'format', command: 'npx prettier --check .' },
    { name: 'lint', command: 'npx eslint . --max-warnings 0' },
    { name: 'unit tests', command: 'npx jest' },
  ],
  [
    { name: 'browser build', command: 'npx tsx scripts/buildWeb.ts' },
    { name: 'native projects', command: 'npx tsx scripts/checkNative.ts' },
  ],
  // The walks mostly wait, which leaves the machine time for the bundles.
  [
    { name: 'Android and iOS apps', command: 'npx tsx phones/test.ts' },
    { name: 'size of the first download', command: 'npx tsx scripts/checkDownload.ts' },
    { name: 'end-to-end tests', command: 'npx playwright test' },
    { name: 'trial of the bench', command: 'npm run bench -- --trial' },
  ],
];

/** What the check prints is shown in one piece, when it ends. */
function run({ name, command }: Check): Promise<Result> {
  const started = Date.now();
  return new Promise((resolve) => {
    const chunks: Buffer[] = [];
    const child = spawn(command, {
      shell: true,
      stdio: ['ignore', 'pipe', 'pipe'],
      env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' },
    });
    child.stdout.on('data', (chunk) => chunks.push(chunk));
    child.stderr.on('data', (chunk) => chunks.push(chunk));
    child.on('close', (code) => {
      const seconds = Math.round((Date.now() - started) / 1000);
      const output = Buffer.concat(chunks).toString().trimEnd();
      const passed = code === 0;
      console.log(`\n── ${name}: ${passed ? 'passed' : 'FAILED'} (${seconds} s)\n${output}`);
      resolve({ name, passed, output });
    });
  });
}

async function main() {
  requireChromium();
  const results: Result[] = [];
  for (const group of GROUPS) results.push(...(await Promise.all(group.map(run))));

  const failed = results.filter(({ passed }) => !passed);
  for (const { name, output } of failed) {
    console.log(`\n── ${name} FAILED, its last lines:\n${output.split('\n').slice(-LAST_LINES).join('\n')}`);
  }
  console.log(
    failed.length ? `\nFailed: ${failed.map(({ name }) => name).join(', ')}` : '\nEverything passed.',
  );
  console.log(`Checks: ${results.length - failed.length} passed, ${failed.length} failed`);
  process.exitCode = failed.length ? 1 : 0;
}

main();
