/*
 * Checks that pages of one browser can share the app's storage while one of them is frozen. A test
 * signs in on the first page, stops its scripts and workers through the debugger, and starts a
 * second page on the same storage. Waking the first page then shows whether it takes up what
 * happened meanwhile. In the last test the page isn't hidden before it stops, and there the second
 * one is held up until the waking.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { composer, openRoom, sendText } from './room';
import { signIn } from './signIn';

/** Headless browsers show all pages at all times. */
const show = (page: Page, state: DocumentVisibilityState) =>
  page.evaluate((visibilityState) => {
    // These stand on the document itself and cover the built-in getters. Without configurable, the
    // later call that turns hidden back to visible would throw.
    Object.defineProperties(document, {
      visibilityState: { configurable: true, value: visibilityState },
      hidden: { configurable: true, value: visibilityState === 'hidden' },
    });
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  }, state);

/** Stops all that runs in a page and its worker, as browsers do some time after it was left. Answers how to wake it. */
async function putToSleep(page: Page) {
  const browser = await page.context().newCDPSession(page);
  const workers: string[] = [];
  // The listener has to come first: switching on auto-attach also reports workers that already
  // run, and a missed one would not be stopped.
  browser.on('Target.attachedToTarget', ({ sessionId }) => workers.push(sessionId));
  await browser.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: false });
  const tellWorkers = (method: string) =>
    workers.map((sessionId) =>
      browser
        .send('Target.sendMessageToTarget', { sessionId, message: JSON.stringify({ id: 1, method }) })
        // It may have ended.
        .catch(() => {}),
    );
  // Pausing needs an enabled debugger, hence two rounds, the first awaited before the second.
  // Scripts then stop at the next statement they run.
  for (const method of ['Debugger.enable', 'Debugger.pause'] as const)
    await Promise.all([browser.send(method), ...tellWorkers(method)]);
  // Disabling the debugger also lets paused scripts run on.
  return () => Promise.all([browser.send('Debugger.disable'), ...tellWorkers('Debugger.disable')]);
}

/** After a login there is much to store. */
const awaitRest = (page: Page) =>
  page.evaluate(async () => {
    for (let quiet = 0; quiet < 10; quiet++) {
      const { held } = await navigator.locks.query();
      // A held lock sets quiet to 0 and the loop goes on at 1, so nine clean looks, 50 ms apart,
      // have to follow: about half a second in all.
      if (held!.some(({ name }) => name!.startsWith('ahp:'))) quiet = 0;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
  });

test('a hidden page that sleeps keeps no other one from starting and writing', async ({ page, server }) => {
  await signIn(page);
  await openRoom(page, '周可');
  await show(page, 'hidden');
  await server.writeAs('second', '在吗');
  // In the room and in the list beside it.
  await expect(page.getByText('在吗', { exact: true })).toHaveCount(2);
  await awaitRest(page);
  const wake = await putToSleep(page);

  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, '周可');
  await sendText(beside, '在的');
  await expect(beside.getByTestId('message-pending')).toHaveCount(0);
  await expect.poll(() => server.log('POST chat.sendMessage')).toHaveLength(1);

  await wake();
  await show(page, 'visible');
  await expect(page.getByText('在的', { exact: true })).toBeVisible();
  await sendText(page, '醒了');
  await expect(beside.getByText('醒了', { exact: true })).toBeVisible();
});

/** Browsers under test keep no page for the way back: here nothing but its events tell it so. */
const tellPassage = (page: Page, type: 'pagehide' | 'pageshow') =>
  page.evaluate((name) => {
    window.dispatchEvent(new PageTransitionEvent(name, { persisted: true }));
  }, type);

test('a page kept for the way back holds no file, and goes on with what was typed', async ({ page }) => {
  await signIn(page);
  await openRoom(page, '周可');
  await composer(page).fill('写了一半');
  // Browsers announce leaving in this order, pagehide and then hidden. The way back below is
  // visible and then pageshow.
  await tellPassage(page, 'pagehide');
  await show(page, 'hidden');
  const wake = await putToSleep(page);

  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, '周可');
  await expect(composer(beside)).toHaveValue('写了一半');
  // Without this the new words could land in front of the draft.
  await composer(beside).press('End');
  await composer(beside).pressSequentially('，在别处写完');
  await beside.getByTestId('messagebox-send-message').click();
  await expect(beside.getByTestId('message-pending')).toHaveCount(0);

  await wake();
  await show(page, 'visible');
  await tellPassage(page, 'pageshow');
  await expect(page.getByText('写了一半，在别处写完', { exact: true })).toBeVisible();
  // The first page keeps its own draft, though the other one has finished and sent that text.
  await expect(composer(page)).toHaveValue('写了一半');
  await sendText(page, '回来了');
  await expect(beside.getByText('回来了', { exact: true })).toBeVisible();
});

test('what a page was sending as it fell asleep is sent by another, and stands there once', async ({
  page,
  server,
}) => {
  await signIn(page);
  await openRoom(page, '周可');
  const call = 'POST chat.sendMessage';
  // Only the first call hangs, for a minute, so the message is still under way when the page falls
  // asleep. The second page's call isn't held up.
  await server.control('POST', 'rules', { rules: [{ call, delay: 60_000, times: 1 }] });
  await sendText(page, '写完就走');
  await composer(page).fill('写了一半');
  await show(page, 'hidden');
  await awaitRest(page);
  const wake = await putToSleep(page);

  const beside = await page.context().newPage();
  await beside.goto('/');
  await openRoom(beside, '周可');
  await expect(beside.getByText('写完就走', { exact: true })).toBeVisible();
  await expect(beside.getByTestId('message-pending')).toHaveCount(0);

  // The wait begins before the waking, since the page then reloads by itself and a load that came
  // first would go unnoticed.
  const restart = page.waitForEvent('load');
  await wake();
  await restart;
  await openRoom(page, '周可');
  await expect(page.getByText('写完就走', { exact: true })).toHaveCount(1);
  await expect(composer(page)).toHaveValue('写了一半');
});

test('a start says what keeps it when a page fell asleep in the midst of its work', async ({ page }) => {
  await signIn(page);
  // Visible pages hold their files between two transactions too.
  const wake = await putToSleep(page);
  const beside = await page.context().newPage();
  await beside.goto('/');
  await expect(beside.getByText('另一个标签页正占用')).toBeVisible();
  await wake();
  // Nothing reloads the second page: its start goes on by itself once the first one runs again.
  await expect(beside.getByTestId('room-list-view')).toBeVisible();
  await expect(beside.getByText('另一个标签页正占用')).toHaveCount(0);
});
