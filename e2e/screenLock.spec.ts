/*
 * Drives the passcode lock through time away, reloads, touch, two tabs, a second server and ended
 * sessions. Time is that of the browser's installed clock: "start" installs it, signs in and sets
 * the lock to five minutes, and "goAway" hides the page, moves the clock on and shows the page
 * again. After "start" a test stands in the lock settings, three screens deep, which back(page, 3)
 * undoes. Passcodes are typed on the keyboard without choosing a field, so the lock or the
 * question has to be there before the typing.
 */
import type { Page } from '@playwright/test';

import { startServer } from '../server';
import { expect, test } from './fixtures';
import { composer, flick, openRoom } from './room';
import { accept, signIn, typePassword } from './signIn';

const PASSCODE = '135790';

const lock = (page: Page) => page.getByTestId('screen-lock');
const choice = (page: Page) => page.getByTestId('change-passcode');
const lockSwitch = (page: Page) => page.getByRole('switch', { name: '以通关密码解锁' });

/** Puts the page into the background, or back to the front. */
const turn = (page: Page, state: 'hidden' | 'visible') =>
  page.evaluate((visibilityState) => {
    // The property is laid over the document's own one and has to be configurable, or the next
    // turn could not define it again. A reload brings a new document and with it the real state.
    Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
    // Changing the property tells nobody, so the event that a browser would send is sent by hand.
    document.dispatchEvent(new Event('visibilitychange'));
  }, state);

async function goAway(page: Page, seconds: number) {
  await turn(page, 'hidden');
  // fastForward jumps: a timer that falls due on the way fires once at most, as on a device that
  // slept. For 280 seconds the clock moves by 280,000 ms.
  await page.clock.fastForward(seconds * 1000);
  await turn(page, 'visible');
}

/**
 * Three screens are opened after the tab. Whoever changes that number has to change the steps
 * given to "back" as well.
 */
async function openLockSettings(page: Page) {
  await page.getByText('我的', { exact: true }).last().click();
  await page.getByTestId('profile-terms-button').click();
  await page.getByTestId('settings-view-security-privacy').click();
  await page.getByTestId('security-privacy-view-screen-lock').click();
}

async function choosePasscode(page: Page, passcode = PASSCODE) {
  await choice(page).waitFor();
  await page.keyboard.type(passcode);
  // The second typing must not begin before the question has changed, or its digits would still
  // fall to the first one.
  await page.getByText('重复您的新密码').waitFor();
  await page.keyboard.type(passcode);
  await choice(page).waitFor({ state: 'hidden' });
}

/** Signed in, with the lock after five minutes. */
async function start(page: Page) {
  // The clock has to be in place before the app loads, so that its timers and dates come from it
  // from the beginning.
  await page.clock.install();
  await signIn(page);
  await openLockSettings(page);
  await lockSwitch(page).click();
  await choosePasscode(page);
  // Five minutes are 300 seconds, the measure for the times in the tests: 280 leave the page open,
  // 300 lock it.
  await page.getByRole('radio', { name: '5分钟后', exact: true }).click();
  await expect(page.getByRole('radio', { name: '5分钟后', exact: true })).toBeChecked();
}

const back = async (page: Page, steps: number) => {
  for (let step = 0; step < steps; step++) {
    await page.goBack();
    // A pause in real time, so that one step has settled before the next is taken.
    await page.waitForTimeout(400);
  }
};

test('the lock comes after the time away that was chosen, hides everything and gives it back', async ({
  page,
  server,
}) => {
  await start(page);
  await back(page, 3);
  await page.getByText('消息', { exact: true }).last().click();
  await openRoom(page, '周可');
  // What comes with the first load is not read aloud.
  await expect.poll(() => server.log('POST subscriptions.read')).not.toHaveLength(0);
  await composer(page).fill('还没');
  const devtools = await page.context().newCDPSession(page);
  // Text that an input method is still composing is not yet confirmed. It has to outlast the lock
  // too: "还没" and "写完" are found again below as one draft.
  await devtools.send('Input.imeSetComposition', { text: '写完', selectionStart: 2, selectionEnd: 2 });
  await goAway(page, 280);
  // A check for something hidden passes at once, so a lock that comes late is given half a second
  // to show itself.
  await page.waitForTimeout(500);
  await expect(lock(page)).toBeHidden();

  await server.writeAs('second', '周可写在前面');
  await expect(page.getByRole('log')).toHaveText(/周可写在前面/);
  await turn(page, 'hidden');
  // Written while nobody looks, and followed by the full five minutes, so the page is locked when
  // it is shown again.
  await server.writeAs('second', '没人在时写的');
  await page.clock.fastForward(300_000);
  await turn(page, 'visible');
  await lock(page).waitFor();
  for (const who of ['bailu', 'second']) await server.writeAs(who, '路过的人不该看到');
  // Going back may lead nowhere or fail, and either will do. What counts is what the screen shows
  // afterwards.
  await page.goBack({ waitUntil: 'commit' }).catch(() => {});
  await page.keyboard.press('Escape');
  await page.waitForTimeout(1500);
  // \P{L} stands for whatever is not a letter, so digits and signs of the keys may be there, but
  // the only words on the whole page are the lock's own.
  expect(await page.locator('body').innerText()).toMatch(/^\P{L}*请输入密码\P{L}*$/u);
  // The count asks for more than being hidden: the texts may not be in the document at all, where
  // a reader or a search could still find them.
  await expect(page.getByText(/周可|还没写完|路过/)).toHaveCount(0);

  await page.keyboard.type(PASSCODE);
  await expect(composer(page)).toHaveValue('还没写完');
  // The focus has to return by itself, as nothing has been pressed since the lock was opened.
  await expect(composer(page)).toBeFocused();
  await page.getByTestId('messagebox-send-message').filter({ visible: true }).click();
  await expect(composer(page)).toHaveValue('');

  await goAway(page, 300);
  await lock(page).waitFor();
  // The browser's history follows the lock; in the midst of that it would drop the reload.
  await page.waitForTimeout(400);
  await page.reload();
  await lock(page).waitFor();
  await expect(page.getByText(/周可/)).toHaveCount(0);
  await page.keyboard.type(PASSCODE);
  await page.getByTestId('room-list-view').waitFor();
});

/** Types so that each thumb lands before the other one has gone. The last one stays. */
async function typeWithThumbs(page: Page, passcode: string) {
  const fingers = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints });
  // The places are measured before the first touch, so that no measuring comes between one thumb
  // and the next.
  const places: { x: number; y: number; id: number }[] = [];
  for (const [index, digit] of [...passcode].entries()) {
    const { x, y } = (await page.getByTestId(`passcode-key-${digit}`).boundingBox())!;
    // A key is 78 high, so 39 from its corner is its middle. The ids alternate 0, 1, 0, 1, which
    // keeps the thumb that lands apart from the one that still lies.
    places.push({ x: x + 39, y: y + 39, id: index % 2 });
  }
  for (const [index, place] of places.entries()) {
    // Just the thumb before this one: nothing for the first digit, and for index 3 the place with
    // index 2.
    const before = places.slice(Math.max(0, index - 1), index);
    await touch('touchStart', ...before, place);
    // The first digit is left out because "before" is empty there, and an end without points would
    // lift the thumb that has just landed.
    if (index) await touch('touchEnd', ...before);
  }
  // The caller decides when the last thumb goes. "land" puts a finger on the key of the first
  // digit again.
  return { land: () => touch('touchStart', places[0]!), lift: () => touch('touchEnd') };
}

test('two thumbs choose and enter a passcode, and press nothing beneath it', async ({ page }) => {
  await page.clock.install();
  await signIn(page);
  await openLockSettings(page);
  await lockSwitch(page).tap();
  for (const title of ['请输入新密码', '重复您的新密码']) {
    await choice(page).getByText(title).waitFor();
    await (await typeWithThumbs(page, PASSCODE)).lift();
  }
  await choice(page).waitFor({ state: 'hidden' });
  await back(page, 3);
  await page.getByText('消息', { exact: true }).last().tap();
  // No delay has been chosen in this test, so the time away is made long: 8 * 3600 is 28,800
  // seconds.
  await goAway(page, 8 * 3600);
  await lock(page).waitFor();

  // Where the keys have to be scrolled, that types nothing.
  const { width, height } = page.viewportSize()!;
  // So low a window makes the keys shrink from 78 to 44, and they still do not all fit. The sizes
  // are polled because the layout follows the window with a delay.
  await page.setViewportSize({ width, height: 332 });
  const key = page.getByTestId('passcode-key-5');
  const expectHeight = (size: number) =>
    expect.poll(async () => (await key.boundingBox())?.height).toBe(size);
  await expectHeight(44);
  await flick(page, key, -120, 'y');
  await expect(page.getByTestId('passcode-key-0')).toBeInViewport({ ratio: 1 });
  // The finger began its pull on a key, yet none of the six digits may count as entered.
  await expect(lock(page).getByLabel('0/6')).toBeVisible();
  await page.setViewportSize({ width, height });
  // The keys must have their full size again before typeWithThumbs measures them, since it reckons
  // with 78.
  await expectHeight(78);

  const { land, lift } = await typeWithThumbs(page, PASSCODE);
  await page.waitForTimeout(500);
  // The six digits have been touched, but the last thumb still lies on its key, and for that long
  // the lock stays.
  await expect(lock(page)).toBeVisible();
  // The page's timers stand still from here to "resume". The extra finger therefore lands before
  // anything that the lock does by a timer, however slow the test is.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000));
  await lift();
  // One digit too many, by a finger that stays until the lock has gone.
  await land();
  await page.clock.resume();
  await lock(page).waitFor({ state: 'hidden' });
  await lift();
  await page.waitForTimeout(500);
  await expect(page.getByTestId('room-list-view')).toBeVisible();
  // The finger was lifted where the list now lies. Had that counted as a press, a room would be
  // open.
  await expect(page.getByTestId('room-view')).toHaveCount(0);
});

test('a lock that is due is opened neither by the clock nor by a new start', async ({ page }) => {
  await start(page);
  await goAway(page, 8 * 3600);
  await lock(page).waitFor();
  await page.waitForTimeout(400);
  // Eight hours back and one minute on: by the clock, barely a minute has passed since the user
  // left, less than the five that are allowed. The lock was already due and must stay.
  await page.clock.setSystemTime(await page.evaluate(() => Date.now() - 8 * 3_600_000 + 60_000));
  await page.reload();
  await lock(page).waitFor();
  await page.keyboard.type(PASSCODE);
  await page.getByTestId('room-list-view').waitFor();
  // Once opened by the passcode, the page starts without the lock, so the old debt is settled and
  // not merely hidden.
  await page.reload();
  await page.getByTestId('room-list-view').waitFor();
  await expect(lock(page)).toBeHidden();

  // Nobody has come back before the clock is set.
  await turn(page, 'hidden');
  await page.clock.fastForward(8 * 3_600_000);
  // Here the clock goes back while the page is still hidden. By the time on return only about a
  // minute has gone by, and still the lock has to come.
  await page.clock.setSystemTime(await page.evaluate(() => Date.now() - 8 * 3_600_000 + 60_000));
  await turn(page, 'visible');
  await lock(page).waitFor();
});

test('the tabs of one browser are open together and closed together', async ({ page, context }) => {
  test.slow();
  await start(page);
  const other = await context.newPage();
  // From here the first tab is in the background and the second in front. They share one context
  // and so one installed clock.
  await turn(page, 'hidden');
  await other.goto('/');
  await other.getByTestId('room-list-view').waitFor();
  let now = await page.evaluate(() => Date.now());
  const pass = async (seconds: number) => {
    await page.clock.fastForward(seconds * 1000);
    // Else the clocks of the two would go apart.
    await page.clock.setSystemTime((now += seconds * 1000));
  };
  // The user is in this one all along.
  for (let minute = 0; minute < 10; minute++) await pass(60);
  await turn(other, 'hidden');
  await turn(page, 'visible');
  await page.waitForTimeout(500);
  await expect(lock(page)).toBeHidden();

  await turn(page, 'hidden');
  // Now both are hidden, and 360 seconds are more than 300, so both have to lock.
  await pass(360);
  for (const tab of [page, other]) {
    await turn(tab, 'visible');
    await lock(tab).waitFor();
  }
  await other.waitForTimeout(400);
  await other.keyboard.type(PASSCODE);
  // The passcode was typed into one tab only, and the other has to open with it.
  for (const tab of [other, page]) await lock(tab).waitFor({ state: 'hidden' });
});

test('a dialog waits behind the lock with what was typed into it', async ({ page }) => {
  await start(page);
  await back(page, 3);
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.getByTestId('rooms-list-view-search').click();
  await page.getByTestId('rooms-list-view-search-input').fill('新品内测');
  await page.getByTestId('rooms-list-view-item-新品内测').click();
  await page.getByTestId('room-view-join-button').click();
  await page.getByTestId('join-code-input').fill('lamp');
  await goAway(page, 300);
  await lock(page).waitFor();
  // While the lock is there the dialog is out of the document, so neither its field nor its text
  // can be reached.
  await expect(page.getByTestId('join-code')).toHaveCount(0);
  // A shortcut pressed over the lock must not open anything behind it, which the check for the
  // sheet further down makes sure of.
  await page.keyboard.press('Control+p');
  await page.keyboard.type(PASSCODE);
  await lock(page).waitFor({ state: 'hidden' });
  await expect(page.getByTestId('modal-sheet')).toBeHidden();
  await expect(page.getByTestId('join-code-input')).toHaveValue('lamp');
  await page.waitForTimeout(300);
  // Typed without choosing the field: the focus must be back in it and the caret at the end, so
  // that the rest of the code joins what was there.
  await page.keyboard.type('2026');
  await page.keyboard.press('Enter');
  await composer(page).waitFor();
});

test('a call goes on behind the lock', async ({ page }) => {
  await start(page);
  await back(page, 3);
  await page.getByText('消息', { exact: true }).last().click();
  await page.getByText('项目组', { exact: true }).first().click();
  await page.getByText('晨雾灯硬件').first().click();
  await page.getByTestId('message-call-join').click();
  await expect(page.frameLocator('iframe').getByText('您已加入会议')).toBeVisible();
  // The main frame has no parent, so this finds the frame of the call.
  const inside = page.frames().find((frame) => frame.parentFrame())!;
  // The title is a mark on the loaded document. Were the frame loaded anew behind the lock, the
  // mark would be lost, and a new call would not pass for the old one.
  await inside.evaluate(() => (document.title = 'the same call'));
  await goAway(page, 300);
  await lock(page).waitFor();
  await expect(page.locator('iframe')).toBeHidden();
  await page.keyboard.type(PASSCODE);
  await expect(page.locator('iframe')).toBeVisible();
  expect(await inside.title()).toBe('the same call');
});

test('the sixth wrong code in a row leaves nothing to do but wait, also after a reload', async ({ page }) => {
  await start(page);
  await goAway(page, 300);
  await lock(page).waitFor();
  for (let entry = 0; entry < 6; entry++) {
    // The reload falls between the third and the fourth entry. Only if the first three are still
    // counted does the sixth in all shut the lock.
    if (entry === 3) {
      await page.reload();
      await lock(page).waitFor();
      await page.waitForTimeout(300);
    }
    await page.keyboard.type('000000');
    await page.waitForTimeout(500);
  }
  await expect(page.getByText('App 已锁定')).toBeVisible();
  await page.reload();
  await expect(page.getByText(/^\d+ 秒后再进行尝试$/)).toBeVisible();
  // The right passcode, too early: it must not open anything while the wait is on.
  await page.keyboard.type(PASSCODE);
  // runFor lets the timers on the way fire one after another, as a countdown needs it, where a
  // jump would fire each at most once.
  await page.clock.runFor(30_000);
  await page.getByText('请输入密码').waitFor();
  await page.keyboard.type(PASSCODE);
  await page.getByTestId('room-list-view').waitFor();
});

/** Goes on to another server by a link, logs in there and locks that too. */
async function lockElsewhere(page: Page, url: string) {
  await page.waitForTimeout(400);
  await page.goto(`/room?host=${new URL(url).host}`);
  await page.getByText('用户名登录').click();
  await typePassword(page, 'demo');
  await page.getByTestId('room-list-view').waitFor();
  await openLockSettings(page);
  // No passcode is chosen here: one exists already, and the switch goes on for the second server
  // without asking for another.
  await lockSwitch(page).click();
  await expect(lockSwitch(page)).toBeChecked();
}

test('whoever gets past the lock by a link to another server can neither change the passcode nor open the first', async ({
  page,
  server,
}) => {
  // It starts the app four times and logs in twice.
  test.slow();
  // Port 0 lets the system pick a free one, so this server does not collide with the one of the
  // fixture.
  const other = await startServer({ port: 0, control: true });
  const question = choice(page).getByText('请输入当前密码');
  const enter = async (code: string) => {
    await page.keyboard.type(code);
    await page.waitForTimeout(500);
  };
  try {
    await start(page);
    await goAway(page, 300);
    await lock(page).waitFor();
    await lockElsewhere(page, other.url);
    // The question is opened at 0, 2 and 4 and closed after 1 and 3, so six wrong entries are
    // spread over three openings. After the last it stays open to show that it is shut.
    for (let entry = 0; entry < 6; entry++) {
      // Asking anew gives no new tries.
      if (entry % 2 === 0) await page.getByTestId('screen-lock-config-view-passcode').click();
      await question.waitFor();
      await enter('000000');
      if (entry % 2 && entry < 5) await page.getByTestId('change-passcode-close').click();
    }
    await expect(choice(page).getByText('App 已锁定')).toBeVisible();
    await page.getByTestId('change-passcode-close').click();
    await page.getByTestId('screen-lock-config-view-passcode').click();
    await expect(choice(page).getByText(/^\d+ 秒后再进行尝试$/)).toBeVisible();

    await page.goto(`/room?host=${new URL(server.url).host}`);
    // The wrong entries were made on the other server, yet they shut the lock of the first as
    // well, since both count together.
    await expect(lock(page).getByText('App 已锁定')).toBeVisible();
    await page.clock.runFor(30_000);
    await lock(page).getByText('请输入密码').waitFor();
    await enter(PASSCODE);
    await page.getByTestId('room-list-view').waitFor();
  } finally {
    await other.stop();
  }
});

test('a new passcode takes the place of the present one, unless the lock comes in between', async ({
  page,
}) => {
  await start(page);
  const change = () => page.getByTestId('screen-lock-config-view-passcode').click();
  await change();
  await choice(page).getByText('请输入当前密码').waitFor();
  await page.keyboard.type(PASSCODE);
  await choice(page).getByText('请输入新密码').waitFor();
  // Else the next one to find the device would choose it.
  await goAway(page, 300);
  await lock(page).waitFor();
  // The half-made change has to be gone for good and not wait behind the lock, or it could be
  // finished without the present passcode.
  await expect(choice(page)).toHaveCount(0);
  await page.keyboard.type(PASSCODE);
  await lock(page).waitFor({ state: 'hidden' });

  await change();
  await choice(page).getByText('请输入当前密码').waitFor();
  await page.keyboard.type(PASSCODE);
  await choice(page).getByText('请输入新密码').waitFor();
  await page.keyboard.type('246802');
  await choice(page).getByText('重复您的新密码').waitFor();
  await page.keyboard.type('246802');
  await choice(page).waitFor({ state: 'hidden' });
  await goAway(page, 300);
  await lock(page).waitFor();
  await page.keyboard.type('246802');
  await lock(page).waitFor({ state: 'hidden' });
});

test('a lock that the server demands can be neither refused nor changed', async ({ page, server }) => {
  // The server's rule has to stand before the login, as the question for a passcode follows right
  // upon that.
  await server.control('POST', 'settings', { Force_Screen_Lock: true, Force_Screen_Lock_After: 300 });
  await accept(page);
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'demo');
  await expect(choice(page).getByText('管理员设置必填')).toBeVisible();
  await page.waitForTimeout(400);
  await page.reload();
  await expect(choice(page).getByText('管理员设置必填')).toBeVisible();
  await expect(page.getByTestId('change-passcode-close')).toHaveCount(0);
  // Neither a reload nor Escape gets rid of the question, and there is no button to close it.
  // "choosePasscode" then finds it still there.
  await page.keyboard.press('Escape');
  await choosePasscode(page);
  await page.getByTestId('room-list-view').waitFor();
  await openLockSettings(page);
  await expect(lockSwitch(page)).toBeDisabled();
  await expect(lockSwitch(page)).toBeChecked();
  // The list with one entry is an exact match: "5分钟后" would fit the pattern too and be one too
  // many, so no other delay is on offer.
  await expect(page.getByText(/后( \(管理员设定\))?$/)).toHaveText(['300 秒后 (管理员设定)']);
});

test('without a passcode there is no lock', async ({ page }) => {
  await signIn(page);
  await openLockSettings(page);
  await lockSwitch(page).click();
  await choice(page).waitFor();
  await page.getByTestId('change-passcode-close').click();
  await expect(lockSwitch(page)).not.toBeChecked();
  // The switch must be off after a new start as well, so nothing was stored when the choice was
  // broken off.
  await page.reload();
  await page.getByTestId('room-list-view').waitFor();
  await openLockSettings(page);
  await expect(lockSwitch(page)).not.toBeChecked();
});

test('a connection that comes back locks nobody out who was there all along', async ({ page, server }) => {
  await start(page);
  await page.clock.fastForward(3_600_000);
  // Emptied so that the login awaited below can only be the one of the new connection.
  await server.control('DELETE', 'log');
  await server.control('POST', 'sockets', { action: 'down' });
  await server.control('POST', 'sockets', { action: 'restore' });
  await expect
    .poll(async () => {
      // With every look the page's clock moves on a second, which fires the timers that
      // reconnecting may wait for.
      await page.clock.runFor(1000);
      return (await server.log()).map(({ call }) => call);
    })
    .toContain('method login');
  await page.waitForTimeout(1000);
  await expect(lock(page)).toBeHidden();
});

test('whoever comes next gets past the lock of a session that has ended, and has a passcode of their own', async ({
  page,
  server,
}) => {
  test.slow();
  await start(page);
  await turn(page, 'hidden');
  // The token is taken from the latest logged call that carried one, and with it the session is
  // ended from outside, while the page is hidden and does not do it itself.
  const { headers } = (await server.log()).findLast((call) => call.headers['x-auth-token'])!;
  await fetch(`${server.url}/api/v1/logout`, {
    method: 'POST',
    headers: { 'X-Auth-Token': headers['x-auth-token']!, 'X-User-Id': headers['x-user-id']! },
  });
  await page.clock.fastForward(5 * 3_600_000);
  await page.reload();
  await page.getByText('OK', { exact: true }).click();
  await page.getByText('Halvora号登录').click();
  await typePassword(page, 'second');
  await page.getByTestId('room-list-view').waitFor();
  // The five hours away belonged to the session that has ended and must not lock out the user who
  // has just logged in.
  await expect(lock(page)).toBeHidden();

  await openLockSettings(page);
  await lockSwitch(page).click();
  await choosePasscode(page, '246802');
  await expect(lockSwitch(page)).toBeChecked();
  await goAway(page, 3600);
  await lock(page).waitFor();
  await page.keyboard.type(PASSCODE);
  // The first user's passcode is given time to take effect, so that the lock still standing means
  // that it was refused.
  await page.waitForTimeout(800);
  await expect(lock(page)).toBeVisible();
  await page.keyboard.type('246802');
  await lock(page).waitFor({ state: 'hidden' });
});

test('whoever has forgotten the passcode comes back by the password of the account, unless it locks another workspace', async ({
  page,
  server,
}) => {
  test.slow();
  const endSession = async () => {
    // The session ends on the server first. Closing the connection then makes the page notice it.
    await server.control('POST', 'logout', { username: 'demo' });
    await server.control('POST', 'sockets', { action: 'close' });
  };
  const comeBack = async () => {
    await page.getByText('OK', { exact: true }).click();
    await page.getByText('Halvora号登录').click();
    await typePassword(page, 'demo');
  };
  await start(page);
  await endSession();
  await comeBack();
  // The same user, after logging in with the password, is asked for a new passcode instead of the
  // old one, and without the words about the administrator.
  await choice(page).waitFor();
  await expect(choice(page).getByText('管理员设置必填')).toHaveCount(0);
  await choosePasscode(page, '246802');
  await page.getByTestId('room-list-view').waitFor();
  await goAway(page, 300);
  await lock(page).waitFor();
  await page.keyboard.type('246802');
  await lock(page).waitFor({ state: 'hidden' });

  const other = await startServer({ port: 0, control: true });
  try {
    await lockElsewhere(page, other.url);
    // Only the session on the first server is ended. The one on the other lives on and is still
    // locked by this passcode.
    await endSession();
    await page.clock.fastForward(3_600_000);
    await page.goto(`/room?host=${new URL(server.url).host}`);
    await comeBack();
    // The password is not enough this time: a new passcode chosen here would open the other server
    // too, so the present one is asked for.
    await lock(page).getByText('请输入密码').waitFor();
    await page.keyboard.type('246802');
    await page.getByTestId('room-list-view').waitFor();
  } finally {
    await other.stop();
  }
});
