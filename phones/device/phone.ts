import { readFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import vm from 'node:vm';

import type { KeyCommand } from '../../app/platform/keyCommands.types';
import { type Platform, scriptOf } from '../build';
import { installEngine } from './engine';
import { installExpoModules } from './expoModules';
import { installNativeModules } from './nativeModules';
import { installScreen, type Screen } from './screen';
import type { Sound } from './sound';
import { createStorage, type Storage } from './storage';

/** What belongs to the app's script, which has classes of its own: no type reaches into it. */
export type Foreign = any;

export type SharedItem = { type: 'text' | 'media'; value: string; name?: string };

/** Whether the former screens go before the new ones come. */
export type Order = 'old first' | 'new first';
export const ORDERS: Order[] = ['old first', 'new first'];

export type Settings = {
  platform: Platform;
  isTablet: boolean;
  /** Whether the sensor takes the finger for the user's. */
  recognisesUser: boolean;
  languages: string[];
  launchLink: string | null;
  launchNotification: object | null;
  /** What another app hands over: the share window starts in place of the app. */
  shared: SharedItem[] | null;
  /** Takes what the app prints. */
  log: (line: string) => void;
  /** Of an earlier phone, it makes this one the same device after a restart. */
  storage: Storage;
};

export type Phone = Settings & {
  size: { width: number; height: number };
  /** Of what the app draws in. */
  window: { width: number; height: number };
  /** iOS runs the share window as an extension, which knows of neither the window nor the system's font size. */
  isExtension: boolean;
  /** The app's global object. */
  global: Foreign;
  screen: Screen;
  /** What was thrown, and what a native module would have refused. */
  faults: unknown[];
  /** Native modules and calls that the app looked for, without an answer here. */
  unanswered: Set<string>;
  requests: string[];
  /** Whether the system has its dark look: `setDark` changes it. */
  isDark: boolean;
  /** What each picture measures. */
  pictureSize: { width: number; height: number };
  /** The last gesture attached to each view. */
  gestures: Map<number, number>;
  /** What the app has left to the system so far. */
  opened?: string;
  saved?: string;
  /** The file that another app has last opened. */
  handedOver?: string;
  /** The types of the files that it sent. */
  uploaded: string[];
  /** Those that are on their way. */
  uploads: Set<AbortController>;
  played: unknown[];
  sound: Sound;
  /** What a hardware keyboard's keys are listened for. */
  keyCommands: KeyCommand[];
  /** Key presses that the app had no use for. */
  givenBack: number[];
  showsNotifications: boolean;
  /** The last one that was opened, until the app forgets it. */
  lastNotification: object | null;
  /** While it has no network, nothing leaves the phone. */
  isOffline: boolean;
  /** What Android's calls wait for after that: they go on by the connection that died, until the app has it closed. */
  deadLine?: { since: number; end: Promise<void>; close: () => void };
  /** The addresses of those that have waited so. */
  stuckCalls: string[];
  /** Whether Android wants its memory for the camera. */
  endsBehindCamera: boolean;
  hasEnded: boolean;
  hasRestarted: boolean;
  isClosed: boolean;
  /** Evaluates code as the app's own. */
  inside: (code: string) => Foreign;
  /** A copy made of the app's own classes, which is what native code hands over. */
  copy: (value: unknown) => Foreign;
  promise: (promise: Promise<unknown>) => Foreign;
  /** Runs what the app handed over, as the system does: an error ends nothing but is noted. */
  guard: <Args extends unknown[], T>(callback: (...args: Args) => T) => (...args: Args) => T | undefined;
  fail: (error: unknown) => void;
  /** Notes what a native module would not take, once. */
  refuse: (text: string) => void;
  callModule: (name: string, method: string, ...args: unknown[]) => void;
  emit: (event: string, body: unknown) => void;
  stopTimers: () => void;
  closeSockets: () => void;
  loseNetwork: () => void;
  findNetwork: () => void;
  setDark: (isDark: boolean) => void;
  start: (component: string, props?: object) => void;
  takeDown: () => void;
  /**
   * Draws the screens anew in the same script, as Android does after a change of the font size, and iOS after it took back the
   * window. A link may be what the user comes back by.
   */
  drawAnew: (order: Order, link?: string) => Promise<void>;
  /** Opens a link while the app runs. */
  openLink: (url: string) => void;
  /** Whether the launch picture hides the screens. iOS lays it over each window that it opens. */
  isCovered: boolean;
  openNotification: (notification: object) => void;
  /** Those that the app has open. */
  findDatabases: () => string[];
  /** Notes what Android leaves open for as long as the app's process lives, unlike iOS. */
  leaveDatabases: () => void;
  /** Whether its user looks at another app, from `leave` to `comeBack`. */
  isAway: boolean;
  leave: () => void;
  comeBack: () => void;
  close: () => void;
};

/** Where the operator's chat server, web pages and web application are; here, one server is all of them. */
const findAddresses = (server: string) => ({
  BASE_API_URL: server,
  WEB_BASE_DOMAIN: `${server}/`,
  WEB_APP_ORIGIN: server.replace('//', '//discover.'),
});

const scripts = new Map<Platform, string>();

/** The script as built, but for the operator's addresses. */
function loadScript(platform: Platform, server: string): string {
  let script = scripts.get(platform) ?? readFileSync(scriptOf(platform), 'utf8');
  scripts.set(platform, script);
  for (const [name, address] of Object.entries(findAddresses(server))) {
    const line = new RegExp(`^(\\s*var ${name} = ).*;$`, 'm');
    if (!line.test(script)) throw new Error(`The script names no ${name}`);
    script = script.replace(line, (_line, start) => `${start}${JSON.stringify(address)};`);
  }
  return script;
}

/** Longer than new screens take to settle. */
const SETTLING = 1500;
/** Until then one could still press the old ones. */
const GOING = 100;

const phones: Phone[] = [];
// A promise that nobody handles knows whose class it is of.
process.on('unhandledRejection', (error, promise) => {
  const owner = phones.find(({ global }) => promise instanceof global.Promise);
  if (!owner) throw error;
  owner.fail(error);
});

export type Options = Partial<Settings> & Pick<Settings, 'platform'> & { server: string };

/** Runs a phone's script without a phone: the globals of its engine, native modules and a screen in memory. */
export function createPhone({ server, ...options }: Options): Phone {
  const context = vm.createContext({});
  const inside = (code: string) => vm.runInContext(code, context);
  const parse = inside('(text) => JSON.parse(text)');
  const global = inside('globalThis');
  const refused = new Set<string>();
  const size = options.isTablet ? { width: 1180, height: 820 } : { width: 390, height: 844 };
  const isExtension = options.platform === 'ios' && !!options.shared;

  const phone = {
    isTablet: false,
    recognisesUser: true,
    languages: ['zh-Hans-CN'],
    launchLink: null,
    launchNotification: null,
    shared: null,
    log: () => {},
    ...options,
    storage: options.storage ?? createStorage(),
    size,
    window: isExtension && options.isTablet ? { width: 580, height: 640 } : size,
    isExtension,
    global,
    inside,
    faults: [],
    unanswered: new Set(),
    requests: [],
    isDark: false,
    pictureSize: { width: 40, height: 30 },
    gestures: new Map(),
    uploaded: [],
    uploads: new Set(),
    played: [],
    keyCommands: [],
    givenBack: [],
    showsNotifications: false,
    lastNotification: options.launchNotification ?? null,
    isOffline: false,
    stuckCalls: [],
    isAway: false,
    endsBehindCamera: false,
    hasEnded: false,
    hasRestarted: false,
    isClosed: false,
    isCovered: true,

    copy: (value) => (value !== null && typeof value === 'object' ? parse(JSON.stringify(value)) : value),
    promise: (promise) =>
      new global.Promise((resolve: (value: unknown) => void, reject: (error: Error) => void) =>
        promise.then(resolve, ({ message, code }) =>
          reject(Object.assign(new global.Error(message), code && { code })),
        ),
      ),
    guard:
      (callback) =>
      (...args) => {
        if (phone.isClosed) return undefined;
        try {
          return callback(...args);
        } catch (error) {
          phone.fail(error);
          return undefined;
        }
      },
    fail(error) {
      if (!phone.isClosed) phone.faults.push(error);
    },
    refuse(text) {
      if (refused.has(text)) return;
      refused.add(text);
      phone.fail(new Error(text));
    },
    start(component, props = {}) {
      vm.runInContext(loadScript(phone.platform, server), context, { filename: scriptOf(phone.platform) });
      let rootTag = 1;
      const draw = () => {
        if (phone.platform === 'ios') phone.isCovered = true;
        phone.callModule('AppRegistry', 'runApplication', component, {
          rootTag,
          initialProps: props,
          fabric: true,
        });
      };
      const takeDown = (tag: number) => void phone.guard(() => global.RN$stopSurface(tag))();
      phone.takeDown = () => takeDown(rootTag);
      phone.drawAnew = async (order, link) => {
        const former = rootTag;
        rootTag += 10;
        if (order === 'old first') takeDown(former);
        // Android's new screen has a link of its own, if any. iOS goes on naming the first, and tells the new one.
        if (phone.platform === 'android') phone.launchLink = link ?? null;
        draw();
        if (phone.platform === 'ios' && link) phone.openLink(link);
        await wait(SETTLING);
        if (order === 'old first') return;
        takeDown(former);
        await wait(GOING);
      };
      draw();
    },
    openLink: (url) => phone.emit('url', { url }),
    openNotification(notification) {
      phone.lastNotification = notification;
      phone.guard(() =>
        global.expo.modules.ExpoNotificationsEmitter.emit(
          'onDidReceiveNotificationResponse',
          phone.copy(notification),
        ),
      )();
    },
    findDatabases: () =>
      phone.storage.connections.flatMap((each) => (each.phone === phone ? path.basename(each.name) : [])),
    leaveDatabases() {
      if (phone.platform === 'ios') return;
      for (const name of phone.findDatabases())
        phone.refuse(`${name} stays open, and locked by what was being written`);
    },
    loseNetwork() {
      phone.isOffline = true;
      phone.closeSockets();
      // Connections that died in a former gap may still be there.
      if (phone.platform === 'ios' || phone.deadLine) return;
      let close = () => {};
      const end = new Promise<void>((resolve) => (close = resolve));
      phone.deadLine = { since: performance.now(), end, close };
    },
    findNetwork: () => void (phone.isOffline = false),
    setDark(isDark) {
      phone.isDark = isDark;
      phone.emit('appearanceChanged', { colorScheme: isDark ? 'dark' : 'light' });
    },
    leave() {
      phone.isAway = true;
      phone.emit('appStateDidChange', { app_state: 'background' });
      // Only iOS lets them go on.
      if (phone.platform === 'android') phone.uploads.forEach((task) => task.abort());
    },
    comeBack() {
      phone.isAway = false;
      phone.emit('appStateDidChange', { app_state: 'active' });
    },
    close() {
      phone.isClosed = true;
      phone.stopTimers();
      phone.closeSockets();
    },
  } as Partial<Phone> as Phone;

  installEngine(phone);
  installNativeModules(phone);
  installScreen(phone);
  installExpoModules(phone);
  phones.push(phone);
  return phone;
}
