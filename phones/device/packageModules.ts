/*
 * Answers for the native modules of community packages and for those that the script needs to run,
 * such as microtasks, animations and sockets. `createPackageModules` joins the tables of
 * `createRuntime` and `createSockets` with its own. Some modules only put functions on the app's
 * global object once their `install` is called. Stored values and gestures live in the phone,
 * while open sockets are kept here by the number that the script gave them.
 */
import { writeFileSync } from 'node:fs';

import { type RawData, WebSocket } from 'ws';

import { installEncryption } from './encryption';
import type { Foreign, Phone } from './phone';
import type { Answers } from './systemModules';

/**
 * Called with the error first, which is null after success.
 */
type Tell = (error: unknown, value?: unknown) => void;

function installBase64({ global }: Phone): boolean {
  global.base64FromArrayBuffer = (buffer: Foreign) => Buffer.from(buffer).toString('base64');
  global.base64ToArrayBuffer = (text: string) => {
    const bytes = Buffer.from(text, 'base64');
    const buffer = new global.ArrayBuffer(bytes.length);
    // The view shares its memory with the buffer, so this fills the script's own `ArrayBuffer`.
    new Uint8Array(buffer).set(bytes);
    return buffer;
  };
  return true;
}

function createRuntime(phone: Phone): Answers {
  const { global, guard } = phone;
  const animation = {
    // Nothing moves in between: after 20 ms the animation reports its end with the final value, so
    // that whatever waits for it goes on.
    startAnimatingNode: (_id: number, _node: number, { toValue = 0 }, end: (result: Foreign) => void) =>
      global.setTimeout(() => end(phone.copy({ finished: true, value: toValue })), 20),
  };
  // Microtasks run through `guard`, so one that throws becomes a fault, and one that is due after
  // the phone was closed does nothing. The measuring methods look up `nativeFabricUIManager` with
  // each call, so it may be installed after these modules.
  return {
    NativeMicrotasksCxx: { queueMicrotask: (task: () => void) => queueMicrotask(guard(task)) },
    NativeIdleCallbacksCxx: {
      // Returns the number of a timer, which is why `clearTimeout` can cancel it. That function is
      // read from the global object at once, so the engine's timers have to be installed before.
      requestIdleCallback: (task: (deadline: object) => void) =>
        global.setTimeout(() => task({ didTimeout: false, timeRemaining: () => 10 }), 1),
      cancelIdleCallback: global.clearTimeout,
    },
    NativeDOMCxx: Object.fromEntries(
      ['measure', 'measureInWindow', 'measureLayout'].map((name) => [
        name,
        (...args: unknown[]) => global.nativeFabricUIManager[name](...args),
      ]),
    ),
    NativePerformanceCxx: { now: () => performance.now(), timeOrigin: () => Date.now() },
    NativeAnimatedModule: animation,
    NativeAnimatedTurboModule: animation,
    ReanimatedModule: { installTurboModule: () => true },
    WorkletsModule: { installTurboModule: () => true },
    RNGestureHandlerModule: {
      install() {
        global._isViewFlatteningDisabled = () => false;
        return true;
      },
      attachGestureHandler: (gesture: number, view: number) => void phone.gestures.set(view, gesture),
    },
    NitroModules: { install: () => installEncryption(phone) },
    QuickBase64: { install: () => installBase64(phone) },
  };
}

function createSockets(phone: Phone): Answers {
  const sockets = new Map<number, WebSocket>();
  // `terminate` skips the closing handshake, as a connection does that breaks off. Sockets stay in
  // the map after their end, and terminating them again does nothing.
  phone.closeSockets = () => sockets.forEach((socket) => socket.terminate());
  return {
    WebSocketModule: {
      connect(url: string, protocols: string[] | null, options: Foreign, id: number) {
        const tell = (event: string, body: object) => phone.emit(event, { id, ...body });
        if (phone.isOffline) {
          // Told in a later task, so that `connect` has returned before the script hears of the
          // failure.
          setTimeout(() => tell('websocketFailed', { message: 'No network' }));
          return;
        }
        const socket = new WebSocket(url, protocols ?? [], { headers: options?.headers ?? {} });
        sockets.set(id, socket);
        socket.on('open', () => tell('websocketOpen', { protocol: socket.protocol }));
        socket.on('message', (data: RawData) =>
          tell('websocketMessage', { type: 'text', data: String(data) }),
        );
        socket.on('close', (code, reason) => tell('websocketClosed', { code, reason: String(reason) }));
        socket.on('error', ({ message }) => tell('websocketFailed', { message }));
      },
      // A number without a socket, as after `connect` without a network, is passed over here and
      // in `close`.
      send: (text: string, id: number) => sockets.get(id)?.send(text),
      close: (code: number, reason: string, id: number) => sockets.get(id)?.close(code, reason),
    },
  };
}

/** What the native modules of community packages answer, and those that the app runs on. */
export function createPackageModules(phone: Phone): Answers {
  const { folder } = phone.storage;
  // The storage methods below share this choice: the share extension works on `windowValues`, the
  // app on `values`.
  const values = phone.storage[phone.isExtension ? 'windowValues' : 'values'];
  const frame = { x: 0, y: 0, ...phone.window };
  return {
    ...createRuntime(phone),
    ...createSockets(phone),
    BlobModule: { getConstants: () => ({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'phone.blobs' }) },
    RNCSafeAreaContext: {
      getConstants: () => ({
        initialWindowMetrics: phone.isExtension
          ? null
          : { insets: { top: 47, bottom: 34, left: 0, right: 0 }, frame },
      }),
    },
    RNViewShot: {
      captureRef() {
        // The path is the same each time, so a new shot replaces the one before.
        const file = `${folder}/cache/shot.jpg`;
        writeFileSync(file, 'picture');
        return phone.promise(Promise.resolve(`file://${file}`));
      },
    },
    RNCAsyncStorage: {
      // A key without a value still gets its pair, with null: the result has the length and order
      // of `keys`.
      multiGet: (keys: string[], tell: Tell) =>
        tell(null, phone.copy(keys.map((key) => [key, values.get(key) ?? null]))),
      multiSet(pairs: [string, string][], tell: Tell) {
        // With a key given twice, the later value stays.
        for (const [key, value] of pairs) values.set(key, value);
        tell(null);
      },
      multiRemove(keys: string[], tell: Tell) {
        keys.forEach((key) => values.delete(key));
        tell(null);
      },
      getAllKeys: (tell: Tell) => tell(null, phone.copy([...values.keys()])),
    },
  };
}
