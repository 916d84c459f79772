import { startServer } from '../server';
import { buildPhones, compile, type Platform, PLATFORMS } from './build';
import { User } from './user';

/** From the first start to a restart: what every user of a phone does. */
async function walk(platform: Platform, server: string) {
  const user = new User({ platform, server });
  const text = `Written on ${platform}`;

  await user.logIn();
  await user.press('方海');
  await user.type('messagebox-input', text);
  await user.press('messagebox-send-message');
  await user.see(text);

  await user.press('messagebox-actions');
  await user.press('messagebox-attach-photo');
  await user.see('share-view');
  await user.press('发送');
  await user.waitFor('the upload', () => user.phone.requests.some((call) => call.includes('rooms.upload')));

  user.restart();
  await user.press('方海');
  await user.see(text);
  user.phone.close();
}

async function main() {
  buildPhones();
  const { url, stop } = await startServer();
  const jobs = PLATFORMS.flatMap((platform) => [
    { name: `${platform}, walk`, run: () => walk(platform, url) },
    { name: `${platform}, compiled for its engine`, run: () => compile(platform) },
  ]);
  await Promise.all(
    jobs.map(async ({ name, run }) => {
      const started = Date.now();
      try {
        await run();
        console.log(`${name}: passed (${Math.round((Date.now() - started) / 1000)} s)`);
      } catch (error) {
        console.error(`${name}: FAILED\n${(error as Error).message}\n`);
        process.exitCode = 1;
      }
    }),
  );
  await stop();
  process.exit();
}

void main();
