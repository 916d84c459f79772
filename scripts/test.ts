import { spawn } from 'node:child_process';

import { requireChromium } from './chromium';

type Check = { name: string; command: string };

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
  [{ name: 'browser build', command: 'npx tsx scripts/buildWeb.ts' }],
  // The walks mostly wait, which leaves the machine time for the bundles.
  [
    { name: 'Android and iOS apps', command: 'npx tsx phones/test.ts' },
    { name: 'size of the first download', command: 'npx tsx scripts/checkDownload.ts' },
    { name: 'end-to-end tests', command: 'npx playwright test' },
    { name: 'trial of the bench', command: 'npm run bench -- --trial' },
  ],
];

/** Answers whether the check passed; what it printed is shown in one piece, when it ends. */
function run({ name, command }: Check): Promise<boolean> {
  const started = Date.now();
  return new Promise((resolve) => {
    const output: Buffer[] = [];
    const child = spawn(command, {
      shell: true,
      stdio: ['ignore', 'pipe', 'pipe'],
      env: { ...process.env, EXPO_NO_TELEMETRY: '1', CI: '1' },
    });
    child.stdout.on('data', (chunk) => output.push(chunk));
    child.stderr.on('data', (chunk) => output.push(chunk));
    child.on('close', (code) => {
      const seconds = Math.round((Date.now() - started) / 1000);
      process.stdout.write(`\n── ${name}: ${code === 0 ? 'passed' : 'FAILED'} (${seconds} s)\n`);
      process.stdout.write(Buffer.concat(output));
      resolve(code === 0);
    });
  });
}

async function main() {
  requireChromium();
  const failed: string[] = [];
  let passed = 0;
  for (const group of GROUPS) {
    const results = await Promise.all(group.map(run));
    group.forEach(({ name }, index) => (results[index] ? passed++ : failed.push(name)));
  }
  console.log(failed.length ? `\nFailed: ${failed.join(', ')}` : '\nEverything passed.');
  console.log(`Checks: ${passed} passed, ${failed.length} failed`);
  process.exitCode = failed.length ? 1 : 0;
}

main();
