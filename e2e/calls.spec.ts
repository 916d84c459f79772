import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { openNotification } from './notifications';
import { openRoom } from './room';
import { signIn } from './signIn';

test.use({
  launchOptions: async ({ launchOptions }, use) =>
    use({
      ...launchOptions,
      args: [
        ...(launchOptions.args ?? []),
        '--use-fake-device-for-media-stream',
        '--use-fake-ui-for-media-stream',
      ],
    }),
});

const KEEP_ALIVE = 'POST video-conference/jitsi.update-timeout';

/** A press from outside takes longer on a busy machine than the call waits. */
const leaveAtOnce = () =>
  new Promise<void>((resolve) => {
    const observer = new MutationObserver(() => {
      const button = document.querySelector<HTMLElement>('[data-testid="jitsi-meet-view-leave"]');
      if (!button) return;
      observer.disconnect();
      button.click();
      resolve();
    });
    observer.observe(document.body, { childList: true, subtree: true });
  });

async function openCallRoom(page: Page) {
  await signIn(page);
  await page.getByText('项目组', { exact: true }).first().click();
  await page.getByText('晨雾灯硬件').first().click();
}

test('joins the call of a room on the conference server, and keeps it alive until leaving', async ({
  page,
  server,
}) => {
  await server.control('POST', 'settings', { Jitsi_Enabled_TokenAuth: true });
  const keptAlive = async () => (await server.log(KEEP_ALIVE)).length;
  await openCallRoom(page);
  const join = page.getByTestId('message-call-join');

  // Leaving before it starts calls nobody.
  const left = page.evaluate(leaveAtOnce);
  await join.click();
  await left;
  await page.waitForTimeout(1500);
  await expect(page.getByTestId('jitsi-meet-view')).toHaveCount(0);
  expect(await keptAlive()).toBe(0);

  await page.clock.install();

  await join.click();
  const frame = page.locator('iframe');
  const address = new URL((await frame.getAttribute('src')) ?? '');
  const settings = await (await page.request.get('/api/v1/settings.public?count=0')).json();
  const valueOf = (id: string) => settings.settings.find(({ _id }: { _id: string }) => _id === id).value;
  expect(address.host).toBe(valueOf('Jitsi_Domain'));
  expect(address.pathname).toContain(`/${valueOf('Jitsi_URL_Room_Prefix')}${valueOf('uniqueID')}`);
  expect(address.searchParams.get('jwt')?.split('.')).toHaveLength(3);
  await expect(page.frameLocator('iframe').getByText('您已加入会议')).toBeVisible();
  await expect.poll(keptAlive).toBe(1);
  // The conference can't reach into the page around it.
  const inside = page.frames().find((candidate) => candidate.parentFrame());
  const reach = () => inside?.evaluate(() => window.parent.document.title);
  await expect(reach()).rejects.toThrow(/cross-origin/);

  await page.clock.fastForward(10_000);
  await expect.poll(keptAlive).toBe(2);

  await page.getByTestId('jitsi-meet-view-leave').click();
  await expect(frame).toHaveCount(0);
  await page.clock.fastForward(20_000);
  await page.waitForTimeout(300);
  expect(await keptAlive()).toBe(2);
});

test('a call on a tablet outlasts a narrow window, and ends for a notification only when its user agrees', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await signIn(page);
  await openRoom(page, '周可');
  await page.getByTestId('room-view-title-周可').click();
  await page.getByText('视频通话').click();
  const inCall = page.frameLocator('iframe').getByText('您已加入会议');
  await expect(inCall).toBeVisible();
  await page.locator('iframe').evaluate((frame) => frame.setAttribute('data-first', ''));

  await page.setViewportSize({ width: 600, height: 800 });
  const rid = await server.findConversation('fanghai');
  const message = { rid, type: 'd', name: 'fanghai', messageType: '' };
  await openNotification(page, message);
  await page.getByTestId('dialog').getByText('取消', { exact: true }).click();
  await expect(page.locator('iframe[data-first]')).toBeVisible();

  await openNotification(page, message);
  await page.getByTestId('dialog').getByText('离开', { exact: true }).click();
  await expect(page.locator('iframe')).toHaveCount(0);
  // Only now there is one column.
  await expect(page.getByTestId('room-view')).toBeHidden();
});

test('announces no call where the conference server is out of reach', async ({ page, server }) => {
  await page.route(/^http:\/\/meet\./, (route) => route.abort());
  await openCallRoom(page);
  await page.getByTestId('message-call-join').click();
  await expect(page.getByText('无法连接通话服务器')).toBeVisible();
  await expect(page.getByTestId('jitsi-meet-view')).toHaveCount(0);
  expect(await server.log(KEEP_ALIVE)).toEqual([]);
});

test('opens no call where the server has them switched off', async ({ page, server }) => {
  await server.control('POST', 'settings', { Jitsi_Enabled: false });
  await openCallRoom(page);
  await page.getByTestId('message-call-join').click();
  await expect(page.getByText('此服务器未开启通话')).toBeVisible();
  await expect(page.getByTestId('jitsi-meet-view')).toHaveCount(0);
});
