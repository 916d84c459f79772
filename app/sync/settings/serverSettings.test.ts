/** @jest-environment node */
import { calm, changeSettings, disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { store } from '@/store';
import { selectServerRequest } from '@/store/actions/server';

import { getContext } from '../context';
import {
  applySettingChange,
  catchUpWithSettings,
  getLoginSettings,
  getSettings,
  hasLoginSettings,
  reloadLoginSettings,
} from './serverSettings';

/**
 * The questions for the login forms and for the session both go to this path, so a disturbance can
 * meet either.
 */
const CALL = 'GET settings.public';
const settings = () => store.getState().settings;

test('nobody waits long for settings that fail to come; they come by themselves, and once', async () => {
  const url = await openTestServer();
  await disturb(url, { call: CALL, status: 502, times: 3 });
  const context = await logIn(url);
  // The login has returned while the settings are still failing to come. Had it waited for them,
  // there would be a value here.
  expect(settings().Message_TimeFormat).toBeUndefined();

  await until(() => settings().Message_TimeFormat);
  // Three that failed, theirs, and one for what has changed since.
  await until(async () => (await getCalls(url, CALL)).length === 5);
  // The load is kept for its context, so this hands back the same promise and the count stays at
  // five.
  await getSettings(context);
  expect(await getCalls(url, CALL)).toHaveLength(5);
});

test('what changes while somebody still types their password is known after the login', async () => {
  const url = await openTestServer();
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url);
  // Fills the store with the size from before the change, so the 12,000,000 awaited below must
  // have been learnt afterwards.
  await getSettings(getContext()!);
  await changeSettings(url, { FileUpload_MaxFileSize: 12_000_000 });
  await logIn(url);
  await until(() => settings().FileUpload_MaxFileSize === 12_000_000);
});

test('a change counts at once, however long the database is busy', async () => {
  const context = await logIn(await openTestServer());
  // Must not be awaited yet: the dispatch runs before the first await inside, so the store holds
  // the new size as soon as the promise is returned.
  const isStored = applySettingChange(context, { _id: 'FileUpload_MaxFileSize', value: 13_000_000 });
  expect(settings().FileUpload_MaxFileSize).toBe(13_000_000);
  await isStored;
});

test('a change stays that is told while an older answer is on its way', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  // Both of the app's own questions must have been made by now, or one of them would use up the
  // mock that works only once.
  await until(async () => (await getCalls(url, CALL)).length === 2);
  const { client } = context;
  const { getPublic } = client;
  jest.spyOn(client, 'getPublic').mockImplementationOnce(async (...question) => {
    // The answer is fetched before the change is applied, so it still carries the old size when it
    // is compared.
    const answer = await getPublic(...question);
    await applySettingChange(context, { _id: 'FileUpload_MaxFileSize', value: 13_000_000 });
    return answer as never;
  });
  // The store now differs from what was noted before the question, and for such a setting the
  // answer is passed over.
  await catchUpWithSettings(context);
  expect(settings().FileUpload_MaxFileSize).toBe(13_000_000);
});

test('a server is asked again for what its login forms need, until it has answered', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  await getSettings(context);
  // The app asks anew after the login, at any moment from now on.
  await disturb(url, { call: CALL, status: 502, times: 9 });
  // Neither call throws. Each logs its failure and adds no places for the login settings, so the
  // key that is looked for stays absent.
  await getLoginSettings({ server: url });
  await reloadLoginSettings(context);
  expect(hasLoginSettings(settings())).toBe(false);

  // It has no word on the form, which is an answer too.
  await calm(url);
  const body = { success: true, settings: [{ _id: 'Site_Url', value: url }] };
  await disturb(url, { call: CALL, body, times: 9 });
  await reloadLoginSettings(context);
  expect(hasLoginSettings(settings())).toBe(true);
  // The key is there with undefined as its value, which is how an answer that leaves out the form
  // differs from no answer at all.
  expect(settings()).toMatchObject({ Accounts_ShowFormLogin: undefined, Site_Url: url });
  // The reload adds to what the session has loaded and clears none of it.
  expect(settings().Message_TimeFormat).toBeTruthy();
});
