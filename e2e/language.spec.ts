/*
 * Drives the app in a browser through changes of language and checks the words and the layout's
 * direction that follow. A choice is made either in the settings, through `openLanguages`, or by
 * `server.act`, which stores the preference from outside the page as another device would. Two
 * tests instead put a script into the page that rewrites its texts as a translating browser does,
 * then change data on the server and wait for the rewritten result. The order inside a test
 * counts: a server rule, a route or a wait for a response has to stand before the step that it is
 * meant to catch.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { openRoom, sendText } from './room';
import { signIn, typePassword } from './signIn';

/**
 * The tab may be found by its role or by its bare text, and `last()` settles on one element, since
 * a click on a locator with several matches fails.
 */
const openLanguages = async (page: Page) => {
  await page
    .getByRole('tab', { name: '我的' })
    .or(page.getByText('我的', { exact: true }))
    .last()
    .click();
  // Both names are needed because the Arabic test comes here a second time, from the Arabic
  // screen, to switch back.
  await page.getByText(/^(设置|الإعدادات)$/).click();
  await page.getByTestId('settings-view-language').click();
};

test('a language chosen elsewhere changes the screens where they stand', async ({ page, server }) => {
  await signIn(page);
  // The choice is made after the login, so the page has started in the old language and holds
  // nothing of the new one yet.
  await server.act('demo', 'POST users.setPreferences', { data: { language: 'zh-TW' } });
  // The server tells the language with the login, long after the stored rooms show.
  await server.control('POST', 'rules', { rules: [{ call: 'POST login', delay: 4000 }] });
  // The wait begins before the reload, as a response that arrived earlier would be missed.
  const table = page.waitForResponse(/secondChinese/);
  await page.reload();
  await page.getByTestId('rooms-list-view-item-周可').filter({ visible: true }).click();
  const input = page.getByTestId('messagebox-input');
  // Typed while the delayed login still holds back the new language, so the change happens around
  // an unsent text.
  await input.fill('半句话');
  await table;

  // The menu is opened once the table has come, so its words have to be those of the new language.
  // The message itself is content and keeps its text.
  await page.getByText('下班走吗？地铁站见').click({ button: 'right' });
  await expect(page.getByRole('menuitem', { name: '回复讨论串' })).toBeVisible();
  await page.keyboard.press('Escape');
  // The half sentence must outlast the change: the words are replaced around the field without
  // emptying it.
  await expect(input).toHaveValue('半句话');
  await page.getByTestId('header-back').click();
  await page.getByTestId('rooms-list-view-sidebar').click();
  await expect(page.getByTestId('sidebar-logout')).toContainText('登出');
});

test('Arabic mirrors the whole app, and Chinese turns it back', async ({ page }) => {
  await signIn(page);
  const drawer = page.getByTestId('rooms-list-view-sidebar');
  // The button lies near the left edge in a layout from left to right and far from it in a
  // mirrored one, so 200 pixels tell the two apart.
  const xOfDrawer = async () => (await drawer.boundingBox())!.x;
  await openLanguages(page);
  await page.getByTestId('language-view-ar').click();
  await expect.poll(xOfDrawer).toBeGreaterThan(200);
  await page.getByRole('tab', { name: '项目组' }).click();
  // The preview of one's own last message begins with the word for oneself, which shows that
  // composed texts change as well as fixed labels.
  await expect(page.getByText(/^أنت: /).first()).toBeVisible();

  await openLanguages(page);
  await page.getByTestId('language-view-zh-CN').click();
  // Polled, because the layout may turn a moment after the click.
  await expect.poll(xOfDrawer).toBeLessThan(200);
  await page.getByRole('tab', { name: '项目组' }).click();
  await expect(page.getByText(/^我: /).first()).toBeVisible();
});

test('words and layout turn round together when another device chose a language', async ({
  page,
  server,
}) => {
  // While the button has no box the answer is -1, which is not above 200, so the poll for the
  // mirrored layout goes on instead of failing on null.
  const xOfDrawer = async () => (await page.getByTestId('rooms-list-view-sidebar').boundingBox())?.x ?? -1;
  const choose = (language: string) =>
    server.act('demo', 'POST users.setPreferences', { data: { language } });
  // Stored before the first login, so the account brings a language that this browser has not used
  // yet.
  await choose('ar');
  await signIn(page);
  await expect.poll(xOfDrawer).toBeGreaterThan(200);
  // "Yesterday" or a weekday beside each older message.
  const day = page.getByText(/^\p{Script=Arabic}+$/u).first();
  await expect(day).toBeVisible();

  await choose('zh-CN');
  await page.reload();
  // The first start after the new choice still has to show the Arabic day.
  await expect(day).toBeVisible();
  // The start after the one that hears of it.
  await expect(async () => {
    // Each round reloads and gives the Chinese day five seconds. If that start is still Arabic,
    // the next round reloads again.
    await page.reload();
    await expect(page.getByText(/^(昨天|星期.)$/).first()).toBeVisible({ timeout: 5000 });
  }).toPass();
  // Read once, without a poll: as soon as the words are Chinese the layout must have turned too,
  // otherwise the two came apart.
  expect(await xOfDrawer()).toBeLessThan(200);
});

test("a logout leads back to the device's language and direction, and still tells why the server wanted it", async ({
  page,
  server,
}) => {
  // Two logins, a logout and a refused start take long, so the test gets three times the usual
  // time.
  test.slow();
  const direction = () => page.locator('html').getAttribute('dir');
  await server.act('demo', 'POST users.setPreferences', { data: { language: 'ar' } });
  await signIn(page);
  await expect.poll(direction).toBe('rtl');
  await page.getByTestId('rooms-list-view-sidebar').click();
  await page.getByTestId('sidebar-logout').click();
  await page.getByRole('alert').getByRole('button').last().click();
  await page.getByText('Halvora号登录').click();
  // No poll here either: when the login button can be pressed, the direction must already be back.
  expect(await direction()).toBe('ltr');

  await typePassword(page, 'demo');
  await expect.poll(direction).toBe('rtl');
  // The list shows that this login is through. A rule set earlier could have refused it instead of
  // the one after the reload.
  await page.getByTestId('room-list-view').waitFor();
  const body = { status: 'error', message: "You've been logged out by the server." };
  await server.control('POST', 'rules', { rules: [{ call: 'POST login', status: 401, body }] });
  await page.reload();
  // The notice is expected in Chinese, although the account's language is Arabic and the server's
  // message is English.
  await page.getByText('服务器已将您退出登录，请重新登录').waitFor();
  await page.getByText('OK', { exact: true }).click();
  await page.getByText('Halvora号登录').waitFor();
  expect(await direction()).toBe('ltr');
});

test('a language whose words can not be fetched is told of and changes nothing', async ({ page, server }) => {
  await signIn(page);
  // The route has to stand before the choice, which is what makes the app ask for the German
  // table.
  await page.route(/german/, (route) => route.abort());
  await openLanguages(page);
  await page.getByTestId('language-view-de').click();
  await expect(page.getByText('正在保存偏好设置出现错误!')).toBeVisible();
  await page.getByText('OK', { exact: true }).click();
  await expect(page.getByTestId('room-list-view')).toBeInViewport();
  // The table must be fetched before the choice is stored: when the fetch fails, the server may
  // not have heard of the new language.
  expect((await server.log()).filter(({ call }) => call.includes('setPreferences'))).toEqual([]);
});

/** Does with the page what a browser does that translates it: its own elements take the place of the texts, also of later ones. */
const translate = (page: Page) =>
  page.evaluate(() => {
    const replaceTexts = () => {
      const texts: Text[] = [];
      const walker = document.createTreeWalker(document.getElementById('root')!, NodeFilter.SHOW_TEXT);
      // The texts are gathered first, because a walker whose current node has been taken out of
      // the page finds no way on.
      while (walker.nextNode()) texts.push(walker.currentNode as Text);
      // Texts inside a `font` are the script's own. Without this test each pass would wrap them
      // again, and the observer would start passes without end.
      for (const text of texts.filter(({ data, parentElement }) => data && !parentElement!.matches('font'))) {
        const translated = document.createElement('font');
        // Trimming explains the expected strings: "第一版 " before a bold "很急" becomes "«第一版»«很急»",
        // without the space.
        translated.textContent = `«${text.data.trim()}»`;
        // The node that the app made leaves the page here, so a later write into that node alone
        // would show nothing.
        text.replaceWith(translated);
      }
    };
    const watched = { childList: true, characterData: true, subtree: true };
    // The timer puts the pass after the running script, so the app finishes its own update before
    // its texts are exchanged.
    new MutationObserver(() => setTimeout(replaceTexts)).observe(document.body, watched);
    replaceTexts();
  });

test('a page that the browser translates goes on, and shows what changes', async ({ page, server }) => {
  await server.act('second', 'POST users.setStatus', { status: 'online', message: '在开会' });
  await signIn(page);
  await openRoom(page, '周可');
  await translate(page);
  const subtitle = page.getByTestId('room-header-subtitle');
  await expect(subtitle).toHaveText('«在开会»');
  const { _id: msgId, rid: roomId } = await server.writeAs('second', '第一版 **很急**');
  const message = page.getByTestId(`message-${msgId}`);
  await expect(message).toContainText('«第一版»«很急»');

  const type = (isTyping: boolean) =>
    server.act('second', 'method stream-notify-room', [`${roomId}/typing`, '周可', isTyping]);
  await type(true);
  // Name and words are two separate texts, so each gets its own pair of marks.
  await expect(subtitle).toHaveText('«周可»«正在输入...»');
  await server.act('second', 'POST chat.update', { roomId, msgId, text: '第二版 **很急**' });
  // Only the first text differs between the versions. It has to be replaced while the bold part
  // beside it stays.
  await expect(message).toContainText('«第二版»«很急»');
  await type(false);
  await expect(subtitle).toHaveText('«在开会»');
});

/**
 * Others write into the texts that are there, after a translated copy of each element: there neighbouring texts are one, and
 * what is left over goes off the page.
 */
const mergeTexts = (page: Page) =>
  page.evaluate(() => {
    // Remembers what was last written into each text, so that a pass can tell its own result from
    // a later change by the app.
    const translated = new WeakMap<Text, string>();
    const translateTexts = () => {
      for (const element of document.getElementById('root')!.querySelectorAll('*')) {
        const parts = [...element.childNodes];
        const texts = parts.filter((node) => node instanceof Text);
        // An element without texts also passes here, as `every` is true for an empty list. This is
        // what ends the chain of passes that the script's own writes set off.
        if (texts.every((text) => translated.get(text) === text.data)) continue;
        element.replaceChildren();
        let last: Text | undefined;
        for (const part of parts) {
          // With the children "A", "B", an element and "C", "B" is added to "A" and stays out of
          // the page, the element ends the run, and "C" starts a new one: "AB", element, "C".
          if (part instanceof Text && last) last.data += part.data;
          else element.append(part);
          last = part instanceof Text ? (last ?? part) : undefined;
        }
        for (const text of element.childNodes) {
          if (!(text instanceof Text)) continue;
          // Old marks go first, so "«a»" joined with a new "b" becomes "«ab»" and marks do not
          // pile up.
          text.data = `«${text.data.replace(/[«»]/g, '')}»`;
          translated.set(text, text.data);
        }
      }
    };
    const watched = { childList: true, characterData: true, subtree: true };
    new MutationObserver(() => setTimeout(translateTexts)).observe(document.body, watched);
    translateTexts();
  });

test('a page whose neighbouring texts a translation has made one shows what changes', async ({
  page,
  server,
}) => {
  await signIn(page);
  const row = page.getByTestId('rooms-list-view-item-周可');
  await expect(row).toContainText('置顶');
  const { _id: msgId, rid: roomId } = await server.writeAs('second', '第一版');
  await openRoom(page, '周可');
  const message = page.getByTestId(`message-${msgId}`);
  await server.act('second', 'POST chat.update', { roomId, msgId, text: '第二版' });
  // The edit comes before the translation, so that text and mark already stand side by side when
  // the texts are merged.
  await expect(message).toContainText('第二版 (已编辑)');
  await mergeTexts(page);
  // Label and time share one pair of marks, which proves that the merge took place before the
  // changes below.
  await expect(row).toContainText(/«置顶 \d+:\d+»/);

  await server.act('demo', 'POST rooms.favorite', { roomId, favorite: false });
  // The label has to go although its text now holds the time as well.
  await expect(row).toContainText(/«\d+:\d+»/);
  // The bold version puts an element where a plain text was, so the merged text must give way
  // while the edited mark remains.
  await server.act('second', 'POST chat.update', { roomId, msgId, text: '**第三版**' });
  await expect(message).toContainText(/«第三版»« ?\(已编辑\)»/);

  // The name is known only with the server's answer.
  await sendText(page, '@second 你好');
  await expect(page.getByTestId(/^message-/).filter({ hasText: '«@周可»« 你好»' })).toBeVisible();
});

test.describe('in a German browser', () => {
  test.use({ locale: 'de-DE' });

  // The first two buttons are still found by their Chinese names. German is expected from the
  // login form on.
  test('the first screen with words of the table is German', async ({ page }) => {
    await page.goto('/');
    await page.getByText('同意并继续').click();
    await page.getByText('Halvora号登录').click();
    await expect(page.getByText('Passwort vergessen?')).toBeVisible();
  });
});
