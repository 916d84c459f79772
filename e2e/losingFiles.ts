import type { Page } from '@playwright/test';

/**
 * For a database's worker, whose files a browser closes when its storage process ends. Here that happens at a call of
 * `loseFiles`, or in the midst of a write after `writesLeft` others.
 */
export const LOSING_FILES = `
  const { prototype } = FileSystemFileHandle;
  const open = prototype.createSyncAccessHandle;
  const handles = [];
  let hasLost = false;
  self.loseFiles = () => {
    hasLost = true;
    handles.forEach((handle) => handle.close());
  };
  prototype.createSyncAccessHandle = async function () {
    if (hasLost) throw new DOMException('Connection is lost', 'UnknownError');
    const handle = await open.call(this);
    handles.push(handle);
    const write = handle.write.bind(handle);
    handle.write = (...args) => {
      if (self.writesLeft-- === 0) loseFiles();
      return write(...args);
    };
    return handle;
  };
`;

/** Before the app starts: answers what closes the files under it. */
export async function letLoseFiles(page: Page) {
  await page.context().route('**/worker-*.js', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: `{${LOSING_FILES}}${await response.text()}` });
  });
  return () => page.workers()[0]!.evaluate(() => Reflect.get(self, 'loseFiles')());
}
