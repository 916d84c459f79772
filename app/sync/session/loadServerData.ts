import { logError } from '@/lib/log';
import { store } from '@/store';

import { getCustomEmojis, setCustomEmojis } from '../catalogues/customEmojis';
import { getPermissions, setPermissions } from '../catalogues/permissions';
import { getRoles, setRoles } from '../catalogues/roles';
import { getSlashCommands } from '../catalogues/slashCommands';
import { isCurrent, type ServerContext } from '../context';
import { showKnownBanner } from '../encryption/ownKeys';
import { catchUpWithSettings, getSettings, setSettings } from '../settings/serverSettings';
import { subscribeToServer } from '../streams/followServer';
import { getUsersPresence } from '../streams/presence';
import { untilAnswered } from '../untilAnswered';
import { askOwnRecord } from './ownRecord';
import { registerDevice } from './registeredDevice';

type Step = (context: ServerContext) => Promise<unknown>;

/** Side by side: none waits for another, nor fails with it. */
const runAll = (context: ServerContext, steps: Step[]) =>
  Promise.all(
    steps.map((step) =>
      step(context).catch((error) => {
        if (isCurrent(context)) logError(error);
      }),
    ),
  );

/** The screens would else go by what was true before, and nobody would know. */
const untilLoaded =
  (name: string, load: Step): Step =>
  (context) =>
    untilAnswered(context, name, () => load(context));

async function beginToFollow(context: ServerContext) {
  await subscribeToServer(context);
  await catchUpWithSettings(context);
}

/** Each connection renews by itself what was asked for once. */
const followed = new WeakSet<ServerContext>();

/** Brings up to date what the app keeps of the server besides the rooms, and has itself told of changes. */
export function loadServerData(context: ServerContext) {
  const { id } = store.getState().login.user;
  const isFirst = !followed.has(context);
  followed.add(context);
  void runAll(context, [
    ...(isFirst ? [beginToFollow] : []),
    registerDevice,
    getSettings,
    untilLoaded('permissions', getPermissions),
    untilLoaded('customEmojis', getCustomEmojis),
    untilLoaded('roles', getRoles),
    untilLoaded('slashCommands', getSlashCommands),
    untilLoaded('ownRecord', askOwnRecord),
    (own) => getUsersPresence(own, id),
  ]);
}

/** Puts what is stored of the server in the place of what the store held of the one before. */
export const showStoredData = (context: ServerContext) =>
  runAll(context, [setSettings, setCustomEmojis, setPermissions, setRoles, showKnownBanner]);
