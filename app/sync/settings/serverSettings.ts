import { askNewServer, type NewServer } from '@/client/serverCheck';
import { DatabaseManager, findRecord, findRecords, prepareSave, saveBatch, SettingRecord } from '@/database';
import { logError } from '@/lib/log';
import { readIdentified } from '@/lib/shapes';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { ROOT_INSIDE } from '@/store/actions/app';
import { addSettings, clearSettings, updateSettings } from '@/store/actions/settings';
import type { Settings } from '@/store/types';

import { isCurrent, type ServerContext } from '../context';
import { localAuthenticate } from '../screenLock/localAuthentication';
import { findServerRecord } from '../session/storedSession';
import { untilAnswered } from '../untilAnswered';
import {
  type FetchedSetting,
  findValueField,
  LOGIN_SETTINGS,
  SESSION_SETTINGS,
  type SettingId,
} from './catalogue';
import { serverRecordChanges } from './serverRecordChanges';

type Reply = { success?: boolean; settings?: FetchedSetting[] };

/** Somebody who logs in waits for them. */
const LIMIT = 20_000;

type Ask = (path: string) => Promise<Reply>;

const askServer =
  ({ client, server }: ServerContext): Ask =>
  (path) =>
    client.getPublic(server + path, LIMIT);

async function fetchSettings(ask: Ask, ids: SettingId[], suffix = ''): Promise<FetchedSetting[]> {
  const query = encodeURIComponent(JSON.stringify({ _id: { $in: ids } }));
  const reply = await ask(`/api/v1/settings.public?query=${query}${suffix}`);
  if (reply?.success !== true) throw new Refusal({ status: 200, data: reply });
  return readIdentified(reply.settings) ?? [];
}

/** One entry of what a server or room hides stands for two types of message. */
export const expandHidden = (types: string[]) =>
  types.flatMap((type) => (type === 'mute_unmute' ? ['user-muted', 'user-unmuted'] : [type]));

export function parseSettings(settings: FetchedSetting[]): Settings {
  return Object.fromEntries(
    settings.map(({ _id, value }) => [
      _id,
      _id === 'Hide_System_Messages' ? expandHidden(Array.isArray(value) ? (value as string[]) : []) : value,
    ]),
  );
}

/** What the server left out gets its place too, which tells that the server has answered. */
function addLoginSettings(settings: FetchedSetting[]) {
  const places = Object.fromEntries(LOGIN_SETTINGS.map((id) => [id, undefined]));
  store.dispatch(addSettings({ ...places, ...store.getState().settings, ...parseSettings(settings) }));
}

/** Whether the server has told what its login screens may offer. */
export const hasLoginSettings = (settings: Settings) => 'Accounts_ShowFormLogin' in settings;

/** Puts into the store what the login screens of a server need, and nothing else. */
export async function getLoginSettings(newServer: NewServer) {
  try {
    const settings = await fetchSettings((path) => askNewServer<Reply>(newServer, path), LOGIN_SETTINGS);
    if (settings.length) store.dispatch(clearSettings());
    addLoginSettings(settings);
  } catch (error) {
    logError(error);
    // Those of another server must not pass for its own.
    if (newServer.server !== store.getState().server.server) store.dispatch(clearSettings());
  }
}

/** Asks the current server again for what its login screens need. Answers why that failed. */
export async function reloadLoginSettings(context: ServerContext): Promise<unknown> {
  try {
    const settings = await fetchSettings(askServer(context), LOGIN_SETTINGS);
    if (isCurrent(context)) addLoginSettings(settings);
    return undefined;
  } catch (error) {
    logError(error);
    return error;
  }
}

/** Each means something only with the other. */
const LOCK_SETTINGS = ['Force_Screen_Lock', 'Force_Screen_Lock_After'];

const readLockSettings = (): FetchedSetting[] => {
  const { settings } = store.getState();
  return LOCK_SETTINGS.map((id) => ({ _id: id, value: settings[id] }));
};

const NO_LOCK = {
  autoLock: null,
  autoLockTime: null,
  biometry: null,
  lastLocalAuthenticatedSession: null,
  lockDue: null,
};

/** The lock of somebody who is new on a server: what it demands, and nothing of the former one's. */
export const newLock = (server: string) => ({
  ...NO_LOCK,
  ...serverRecordChanges(server, NO_LOCK, readLockSettings()),
});

const loads = new WeakMap<ServerContext, Promise<void>>();

/** The word of what changes was lost, as with the connection. */
export const forgetSettings = (context: ServerContext) => void loads.delete(context);

/**
 * Loads the server's settings into the store and keeps them for the next start without a network. Once they are there
 * this does nothing more while the connection lasts: the server tells of changes.
 */
export function getSettings(context: ServerContext): Promise<void> {
  const load: Promise<void> =
    loads.get(context) ??
    untilAnswered(context, 'settings', () => loadSettings(context)).catch((error) => {
      if (loads.get(context) === load) loads.delete(context);
      logError(error);
    });
  loads.set(context, load);
  return load;
}

const fetchSessionSettings = (context: ServerContext) =>
  fetchSettings(askServer(context), SESSION_SETTINGS, `&count=${SESSION_SETTINGS.length}`);

async function loadSettings(context: ServerContext) {
  const settings = await fetchSessionSettings(context);
  if (!settings.length || !isCurrent(context)) return;
  store.dispatch(addSettings(parseSettings(settings)));
  await storeInServerRecord(context.server, settings);
  await storeSettings(context, settings);
}

async function storeInServerRecord(server: string, settings: FetchedSetting[]) {
  const record = await findServerRecord(server);
  if (!record) return;
  await saveBatch(DatabaseManager.servers, () => [
    record.prepareUpdate((row) => Object.assign(row, serverRecordChanges(server, row, settings))),
  ]).catch(logError);
  // The chats may be on screen already when the server turns out to want the lock.
  if (store.getState().app.root === ROOT_INSIDE) localAuthenticate(server).catch(logError);
}

function fill(record: SettingRecord, { _id, value, _updatedAt }: FetchedSetting) {
  const field = findValueField(_id);
  if (field) Object.assign(record, { [field]: value });
  record._updatedAt = _updatedAt ? new Date(_updatedAt) : null;
}

async function storeSettings({ database }: ServerContext, settings: FetchedSetting[]) {
  const table = database.get('settings');
  const ids = settings.map(({ _id }) => _id);
  const stored = await findRecords(table, ids);
  await saveBatch(database, () =>
    settings.map((setting) =>
      prepareSave(table, setting._id, stored.get(setting._id), (row) => fill(row, setting)),
    ),
  );
}

/** Puts the stored settings of a server into the store. */
export async function setSettings(context: ServerContext) {
  const records = await context.database.get('settings').query().fetch();
  if (!isCurrent(context)) return;
  const settings = records.map((record) => {
    const field = findValueField(record.id);
    return { _id: record.id, value: field ? record[field] : undefined };
  });
  // What the server has answered meanwhile is newer.
  store.dispatch(addSettings({ ...parseSettings(settings), ...store.getState().settings }));
}

/** A setting changed on the server while the app is connected. */
export async function applySettingChange(context: ServerContext, { _id, value }: FetchedSetting) {
  const field = findValueField(_id);
  if (field === undefined || LOGIN_SETTINGS.includes(_id as SettingId)) return;
  // The database may be busy or full.
  store.dispatch(updateSettings(_id, parseSettings([{ _id, value }])[_id]));
  const record = await findRecord(context.database.get('settings'), _id);
  if (record && field) {
    await saveBatch(context.database, () => [
      record.prepareUpdate((row) => Object.assign(row, { [field]: value })),
    ]);
  }
  if (!isCurrent(context)) return;
  if (LOCK_SETTINGS.includes(_id)) await storeInServerRecord(context.server, readLockSettings());
  // By which the next connection, and the share window, decide whether to take up the keys.
  if (_id === 'E2E_Enable') await storeInServerRecord(context.server, [{ _id, value }]);
}

/** Takes up what has changed since the settings were loaded, which was before the login: until then the server tells nobody. */
export async function catchUpWithSettings(context: ServerContext) {
  await getSettings(context);
  const { settings: before } = store.getState();
  const told = await untilAnswered(context, 'settings since the login', () => fetchSessionSettings(context));
  for (const setting of told) {
    const { _id } = setting;
    const known = store.getState().settings[_id];
    const isSame = JSON.stringify(parseSettings([setting])[_id]) === JSON.stringify(known);
    // What came by the news meanwhile is newer than this answer.
    if (isSame || known !== before[_id] || !isCurrent(context)) continue;
    await applySettingChange(context, setting);
  }
}
