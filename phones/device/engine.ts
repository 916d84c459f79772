/*
 * Turns a global object of Node.js into one like the phone's: first it deletes what the phone
 * lacks, then it adds timers, error hooks, logging and text encoding. What the app does through
 * these globals reaches the rest of the program through phone, by guard, fail and log. In the
 * other direction it gives phone the functions stopTimers, callModule and emit.
 */
import type { Foreign, Phone } from './phone';

/** What the phone's engine lacks of what Node.js has. */
const ABSENT = [
  'WebAssembly',
  'SharedArrayBuffer',
  'Atomics',
  'FinalizationRegistry',
  'Iterator',
  'console',
  'Intl.PluralRules',
  'Intl.RelativeTimeFormat',
  'Intl.ListFormat',
  'Intl.Locale',
  'Intl.Segmenter',
  'Intl.DisplayNames',
  'Intl.DurationFormat',
  'Intl.supportedValuesOf',
  'Intl.DateTimeFormat.prototype.formatRange',
  'Intl.DateTimeFormat.prototype.formatRangeToParts',
  'Array.fromAsync',
  'Object.groupBy',
  'Map.groupBy',
  'Promise.withResolvers',
  'Promise.try',
  'String.prototype.isWellFormed',
  'String.prototype.toWellFormed',
  'ArrayBuffer.prototype.transfer',
  'ArrayBuffer.prototype.resize',
];

const LEVELS = ['debug', 'info', 'warn', 'error'];

/** React Native asks for this only to log it when it isn't there. */
const isNoise = (message: string) => message.includes("getViewManagerConfig('getConstants')");

function removeAbsent(global: Foreign) {
  for (const name of ABSENT) {
    const parts = name.split('.');
    const last = parts.pop()!;
    // Walks to the object that holds the last name: for "Object.groupBy" that is Object, and for
    // "Atomics", with no parts left, the global itself. If a step is missing the result is
    // undefined and nothing is deleted.
    const owner = parts.reduce((object, part) => object?.[part], global);
    if (owner) delete owner[last];
  }
}

function installTimers(phone: Phone) {
  const { global, guard } = phone;
  // Holds the timers that can still fire, by the number the app was given, so that stopTimers can
  // find them.
  const running = new Map<number, NodeJS.Timeout>();
  const stop = (id: number) => {
    clearTimeout(running.get(id));
    running.delete(id);
  };
  const make =
    (set: typeof setTimeout | typeof setInterval, isRepeated: boolean) =>
    (callback: unknown, delay?: number, ...args: unknown[]) => {
      // Without a function to call no timer is made and the app gets no id.
      if (typeof callback !== 'function') return undefined;
      const timer = set(() => {
        // A timer that fires once is forgotten before its callback runs, so it leaves no entry
        // even if that throws. The id is declared below, but is set by then, as timers fire in a
        // later turn.
        if (!isRepeated) running.delete(id);
        guard(() => callback(...args))();
      }, delay ?? 0);
      // The app gets a plain number in place of the Timeout object of Node.js.
      const id = timer[Symbol.toPrimitive]();
      running.set(id, timer);
      return id;
    };
  global.setTimeout = make(setTimeout, false);
  global.setInterval = make(setInterval, true);
  // Goes through the timer above, so a frame is stopped like any other timer. 16 ms make about 62
  // frames a second.
  global.requestAnimationFrame = (draw: (time: number) => void) =>
    global.setTimeout(() => draw(performance.now()), 16);
  // One function serves all three, since their ids come from the same map. An unknown id does
  // nothing.
  global.clearTimeout = global.clearInterval = global.cancelAnimationFrame = stop;
  phone.stopTimers = () => [...running.keys()].forEach(stop);
}

function installErrorHandling(phone: Phone) {
  const { global } = phone;
  const callable = new Map<string, () => Foreign>();
  Object.assign(global, {
    RN$Bridgeless: true,
    RN$useAlwaysAvailableJSErrorHandling: true,
    RN$isRuntimeReady: () => true,
    RN$hasHandledFatalException: () => false,
    RN$notifyOfFatalException() {},
    RN$inExceptionHandler: () => false,
    RN$registerExceptionListener() {},
    RN$handleException(error: Foreign) {
      // Anything can be thrown, even null, hence the optional access and String. Noise is answered
      // with true like the rest, but doesn't reach phone.fail.
      if (!isNoise(String(error?.message))) phone.fail(error);
      return true;
    },
    RN$registerCallableModule: (name: string, get: () => Foreign) => callable.set(name, get),
  });
  // The module is looked up when it is called, not when it registers. It must have registered by
  // then, or this throws. The arguments are copied for the phone.
  phone.callModule = (name, method, ...args) => callable.get(name)!()[method](...args.map(phone.copy));
  phone.emit = phone.guard((event: string, body: unknown) =>
    phone.callModule('RCTDeviceEventEmitter', 'emit', event, body),
  );
}

/** The globals of the phone's engine and of React Native: timers, errors and what the app prints. */
export function installEngine(phone: Phone) {
  const { global } = phone;
  removeAbsent(global);
  global.global = global;
  installTimers(phone);
  installErrorHandling(phone);
  global.nativePerformanceNow = () => performance.now();
  global.nativeLoggingHook = (message: string, level: number) => {
    // The level is an index: 2 prints as "[warn]", and one beyond the list prints as its number.
    if (!isNoise(message)) phone.log(`[${LEVELS[level] ?? level}] ${message}`);
  };
  const facts = { 'OSS Release Version': '1.0.0', Build: 'Release', 'Bytecode Version': 98 };
  global.HermesInternal = {
    hasPromise: () => true,
    useEngineQueue: () => true,
    // Node.js tells of rejections that nobody handles: see phone.ts.
    enablePromiseRejectionTracker() {},
    getRuntimeProperties: () => phone.copy(facts),
  };
  global.btoa = (text: string) => btoa(text);
  global.atob = (text: string) => atob(text);
  // The class is made inside the phone so that its Uint8Array is the phone's own. The encoder of
  // Node.js hands it only a list of numbers: "é" arrives as [195, 169].
  const makeEncoder = phone.inside(`(encode) => class TextEncoder {
    get encoding() { return 'utf-8'; }
    encode(text = '') { return new Uint8Array(encode(String(text))); }
  }`);
  global.TextEncoder = makeEncoder((text: string) => [...new TextEncoder().encode(text)]);
}
