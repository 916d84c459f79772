/*
 * Spoils what the server answers and checks that each list still shows its sound entries.
 * answerOddly sits between page and server and passes the REST answers through addOddRecords,
 * which puts odd copies before the sound records. Every entry of VISITS names a list, the way to
 * it and a text from a sound record. The tests go through them one after another, each from a
 * fresh page, and look for that text and for the absence of the error message.
 */
import type { Page } from '@playwright/test';

import { expect, test } from './fixtures';
import { signIn } from './signIn';

type Fields = Record<string, unknown>;

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const FIELDS = ['_id', 'name', 'username', 'roles', 'type', 't', 'fname', 'u', 'user', 'description'];
/**
 * undefined is dropped by JSON.stringify, so in that copy the field is missing altogether when it
 * reaches the page.
 */
const ODD_VALUES = [null, undefined, 7, { odd: true }, [null]];

/** Each list of records begins with nothing, a word, and copies of its first record, each with one odd field. */
function addOddRecords(value: unknown): unknown {
  if (Array.isArray(value)) {
    // Goes into each element first, so lists inside the records get their odd entries too.
    const sound = value.map(addOddRecords);
    const first = value[0];
    if (!isRecord(first)) return sound;
    // The copies come from the untouched first record. If it has _id and name of these fields,
    // there are 2 × 5 = 10 of them, those for name with the ids odd-name-0 to odd-name-4. For the
    // field _id the odd value wins over such an id, as it is set last.
    const odd = FIELDS.filter((field) => field in first).flatMap((field) =>
      ODD_VALUES.map((odd, index) => ({ ...first, _id: `odd-${field}-${index}`, [field]: odd })),
    );
    return [null, 'odd', ...odd, ...sound];
  }
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, addOddRecords(field)]));
}

async function answerOddly(page: Page) {
  // The user's own record comes with the login, and once more over the socket.
  await page.routeWebSocket(/websocket/, (socket) => {
    const server = socket.connectToServer();
    // A handler here ends the automatic forwarding from server to page, so each message has to be
    // sent on by hand, changed or not. The other way still runs by itself.
    server.onMessage((text) => {
      const message = JSON.parse(String(text));
      if (message.collection === 'users') Object.assign(message.fields, { roles: null, emails: 7 });
      socket.send(JSON.stringify(message));
    });
  });
  await page.route('**/api/v1/**', async (route) => {
    const response = await route.fetch();
    // Answers that are no JSON yield undefined, and go to the page as they came.
    const body = await response.json().catch(() => undefined);
    if (!isRecord(body)) return route.fulfill({ response });
    // What a method answers comes as a text.
    const json =
      typeof body.message === 'string'
        ? { message: JSON.stringify(addOddRecords(JSON.parse(body.message))) }
        : addOddRecords(body);
    return route.fulfill({ response, json });
  });
}

/**
 * Screens behind the current one may stay in the document with the same test ids.
 */
const seen = (page: Page, id: string | RegExp) => page.getByTestId(id).filter({ visible: true });

const openRoom = async (page: Page, name: string) => {
  await seen(page, 'rooms-list-view-search').click();
  await seen(page, 'rooms-list-view-search-input').fill(name);
  await seen(page, `rooms-list-view-item-${name}`).first().click();
  await seen(page, 'room-view-messages').waitFor();
};
const openAction = async (page: Page, room: string, action: string) => {
  await openRoom(page, room);
  await seen(page, 'room-header').click();
  await seen(page, `room-actions-${action}`).click();
};
const openContacts = async (page: Page, list?: string) => {
  await page.getByText('通讯录', { exact: true }).last().click();
  if (list) await page.getByRole('tab', { name: list }).click();
};
const openDirectory = async (page: Page, text: string, scope?: string) => {
  await seen(page, 'rooms-list-view-create-channel').click();
  await page.getByText('添加联系人').click();
  await page.getByTestId('directory-view-search').fill(text);
  if (scope) await page.getByTestId(`directory-view-scope-${scope}`).click();
};
const openTeam = async (page: Page) => {
  await page.getByRole('tab', { name: '群消息' }).click();
  await seen(page, 'rooms-list-view-item-晨雾项目组').click();
  await seen(page, 'room-view-header-team-channels').click();
};
/** Each time in another room, where no draft is left from the last visit. */
const write = async (page: Page, room: string, text: string) => {
  await openRoom(page, room);
  await seen(page, 'messagebox-input').fill(text);
};
const openQueue = async (page: Page) => {
  // Waits for the count to leave 0, so that the queue is not opened before anyone is in it.
  await expect(page.getByTestId('rooms-list-view-queue-size')).not.toHaveText('0');
  await seen(page, 'rooms-list-view-queue').click();
};
const openVisitor = async (page: Page) => {
  await openQueue(page);
  await page.getByTestId('queue-list-view').getByText('赵先生').click();
  await seen(page, 'room-view-join-button').click();
  await seen(page, 'room-header').last().click();
};

// The list of people nearby needs a place, and the permission to read it.
test.use({
  // Whole lists show at once.
  viewport: { width: 390, height: 6000 },
  permissions: ['geolocation'],
  geolocation: { latitude: 30.2741, longitude: 120.1551 },
});

type Visit = [list: string, open: (page: Page) => Promise<unknown>, sound: string | RegExp];

const VISITS: Record<string, Visit[]> = {
  lists: [
    ['rooms', async () => {}, '周可'],
    ['the drawer', (page) => seen(page, 'rooms-list-view-sidebar').click(), 'demo'],
    ['contacts', (page) => openContacts(page), '方海'],
    ['own groups', (page) => openContacts(page, '我的群'), '客户体验组'],
    ['people nearby', (page) => openContacts(page, '附近的人'), /^\d+米$/],
    ['found people', (page) => openDirectory(page, '罗毅'), '罗毅'],
    ['found groups', (page) => openDirectory(page, '售后', 'channels'), '售后与发货'],
    ['rooms of a team', openTeam, '晨雾灯草图'],
  ],
  rooms: [
    ['messages', (page) => openRoom(page, '售后与发货'), /发货/],
    ['blocks', (page) => openRoom(page, '样品间'), '预约参观'],
    [
      'members',
      async (page) => {
        await openAction(page, '福建门店联络群', 'members');
        await seen(page, 'room-members-view-search').fill('林');
      },
      '林晓舟',
    ],
    ['a person’s groups', (page) => openAction(page, '周可', 'info'), '设计小组'],
    ['files', (page) => openAction(page, '晨雾灯上市', 'files'), /适配器入库了/],
    ['languages', (page) => openAction(page, '设计小组', 'auto-translate'), 'German'],
    [
      'threads',
      async (page) => {
        await openRoom(page, '产品答疑');
        await seen(page, 'room-view-header-threads').click();
      },
      /嗡嗡/,
    ],
    ['mentions', (page) => write(page, '栖木大家庭', '@周'), '周可'],
    ['commands', (page) => write(page, '产品答疑', '/'), /shrug/],
    ['emojis', (page) => write(page, '设计小组', ':sho'), /shoudao/],
  ],
  'the service desk': [
    ['the queue', openQueue, 'Emma Wilson'],
    [
      'a visitor',
      async (page) => {
        await openVisitor(page);
        await seen(page, 'room-actions-info').click();
      },
      '时区',
    ],
  ],
};

for (const [place, visits] of Object.entries(VISITS)) {
  test(`odd records leave out only themselves in ${place}`, async ({ page, server }) => {
    // Every visit loads the app anew, up to ten times in one test, which takes its time.
    test.setTimeout(240_000);
    // Sends method calls through the REST API, where the route of answerOddly changes their
    // answers; over the socket it touches nothing but users.
    await server.control('POST', 'settings', { API_Use_REST_For_DDP_Calls: true });
    // Has to come before signIn, since the login already brings the user's own record.
    await answerOddly(page);
    await signIn(page, place === 'the service desk' ? 'agent' : 'demo');
    for (const [list, open, sound] of visits) {
      await test.step(list, async () => {
        await page.goto('/');
        await seen(page, 'room-list-view').waitFor();
        await open(page);
        // The sound text comes first: the odd records stand before it in the answer, so once it
        // shows, the look for the error message means something.
        await expect(page.getByText(sound).filter({ visible: true }).first()).toBeVisible();
        await expect(page.getByText('出了点问题')).toBeHidden();
      });
    }
  });
}
