/** @jest-environment node */
import { disturb, getCalls, logIn, openTestServer, until } from '../testSession';

import { store } from '@/store';

import { getLoginSettings, getSettings, hasLoginSettings, reloadLoginSettings } from './serverSettings';

const CALL = 'GET settings.public';
const settings = () => store.getState().settings;

test('nobody waits long for settings that fail to come; they come by themselves, and once', async () => {
  const url = await openTestServer();
  await disturb(url, { call: CALL, status: 502, times: 3 });
  const context = await logIn(url);
  expect(settings().Message_TimeFormat).toBeUndefined();

  await until(() => settings().Message_TimeFormat);
  const { length } = await getCalls(url, CALL);
  await getSettings(context);
  expect(await getCalls(url, CALL)).toHaveLength(length);
});

test('a server is asked again for what its login forms need, until it has answered', async () => {
  const url = await openTestServer();
  const context = await logIn(url);
  await getSettings(context);
  await disturb(url, { call: CALL, status: 502, times: 2 });
  await getLoginSettings({ server: url });
  await reloadLoginSettings(context);
  expect(hasLoginSettings(settings())).toBe(false);

  // It has no word on the form, which is an answer too.
  await disturb(url, { call: CALL, body: { success: true, settings: [{ _id: 'Site_Url', value: url }] } });
  await reloadLoginSettings(context);
  expect(hasLoginSettings(settings())).toBe(true);
  expect(settings()).toMatchObject({ Accounts_ShowFormLogin: undefined, Site_Url: url });
  expect(settings().Message_TimeFormat).toBeTruthy();
});
