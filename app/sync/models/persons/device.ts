/*
 * Connects the app's platform modules to one shared `mockDevice`, which outlives single runs of
 * the app until `emptyDevice`. HTTP calls pass from `callServer` through `request` to the matching
 * server's `answer`, and socket frames reach its `hear` after a delay. Callbacks such as `onCall`
 * and `onDialog` let the owner of the model watch calls and answer dialogs.
 */
import { browser as mockBrowser } from '../browser';
import * as mockClock from '../clock';
import { CutOff, LATENCY } from '../ways/Server';
import type { Server } from './Server';

// What the device has beside the pieces of a browser: its network, its notifications and its settings. To be imported before
// the app.

type Hear = ((event: { code?: number; data?: string }) => void) | null;

/**
 * It is open as long as it is in `mockDevice.sockets`; taking it out silences whatever is still
 * under way.
 */
class Socket {
  onopen: Hear = null;
  onclose: Hear = null;
  onerror: Hear = null;
  onmessage: Hear = null;

  constructor(
    private readonly life: mockClock.Life,
    private readonly server: Server,
  ) {
    mockDevice.sockets.add(this);
    // Whether the server is up is asked after the delay, not at construction. If it is down, the
    // socket closes without ever having opened.
    this.later(() => (server.isUp ? this.onopen?.({}) : this.end(1006)));
  }

  private later(job: () => void) {
    void mockClock.sleep(LATENCY).then(() => {
      // Checked after the wait, since the page may have ended or the socket closed meanwhile. The
      // job then runs as part of the page that opened the socket.
      if (!this.life.isOver && mockDevice.sockets.has(this)) mockClock.live(this.life, job);
    });
  }

  send(frame: string) {
    this.later(() => {
      // A frame that reaches a dead server is lost without an error. Otherwise the answer takes a
      // second delay, so a round trip costs twice `LATENCY`.
      if (!this.server.isUp) return;
      const answer = this.server.hear(frame);
      if (answer) this.later(() => this.onmessage?.({ data: this.server.say(answer) }));
    });
  }

  end(code: number) {
    // `delete` is true just once, so `onclose` can't fire twice.
    if (mockDevice.sockets.delete(this)) this.onclose?.({ code });
  }

  close() {
    // Closing from the app's side doesn't call `onclose`.
    mockDevice.sockets.delete(this);
  }
}

type Call = { url: string; name: string; token?: string };

/**
 * Jest lifts `jest.mock` above the imports and lets its factories use outer variables if their
 * names begin with `mock`; hence this name and those of the imports.
 */
const mockDevice = {
  servers: [] as Server[],
  sockets: new Set<{ end(code: number): void }>(),
  settings: new Map<string, string>(),
  isTurned: false,
  /** Under which notifications reach it, until the app wants none. */
  pushToken: 1,
  handleOpen: (() => {}) as unknown as typeof import('@/sync/links/handleOpen').handleOpen,
  onCall: (_: Call) => {},
  /** Somebody reads a dialog, and may then press its last button. */
  onDialog: (_press: () => void, _isQuestion: boolean) => {},
  connect(life: mockClock.Life, address: string) {
    const server = mockDevice.servers.find(({ url }) => address.startsWith(url.replace('http', 'ws')))!;
    return new Socket(life, server);
  },
};

export const device = mockDevice;

type Options = { method?: string; headers?: Record<string, string>; body?: string; signal?: AbortSignal };

async function request(address: string, { method = 'GET', headers = {}, body }: Options) {
  const server = mockDevice.servers.find(({ url }) => address.startsWith(`${url}/`))!;
  const path = address.slice(server.url.length);
  // `/api/v1/rooms.get?x=1` becomes `rooms.get`; a path outside `/api/v1/`, such as `/api/info`,
  // keeps its form.
  const name = path.replace(/^\/api\/v1\/|\?.*$/g, '');
  const token = headers['X-Auth-Token'];
  mockDevice.onCall({ url: server.url, name, token });
  const given = { method, path, token, body: body ? JSON.parse(body) : {} };
  const answer = await server
    .take(name, () => server.answer(given))
    .catch((error) => {
      // `fetch` reports a lost network as a TypeError, so the app gets the same here. Other errors
      // pass unchanged.
      throw error instanceof CutOff ? new TypeError('Network request failed') : error;
    });
  const { status = 200, body: reply = {} } = answer ?? { status: 429, body: { success: false } };
  // Going through text gives the app its own copy, so it can't change the server's objects.
  const text = JSON.stringify(reply);
  return {
    status,
    ok: status < 400,
    url: address,
    headers: { get: () => null },
    text: async () => text,
    json: async () => JSON.parse(text),
  };
}

const callServer = ((address: string, options: Options = {}) => {
  const { signal } = options;
  const calledOff = new Promise<never>((_, reject) => {
    const stop = () => reject(Object.assign(new Error('Aborted'), { name: 'AbortError' }));
    // A signal that has already been aborted fires no event any more, so it has to be asked
    // directly.
    if (signal?.aborted) stop();
    signal?.addEventListener('abort', stop);
  });
  // `request` doesn't look at the signal: an aborted call rejects for the app, yet the server may
  // still carry it out.
  return mockBrowser.answer(mockClock.currentLife()!, () =>
    Promise.race([request(address, options), calledOff]),
  );
}) as never;

/** To be called once the app is loaded, which brings a phone's way of asking. */
export const installNetwork = () => void (globalThis.fetch = callServer);

jest.mock('@/platform/network', () => {
  // Read when the app loads this module, so its sockets belong to that run and fall silent with
  // it.
  const life = mockBrowser.loading;
  return {
    network: {
      headers: {},
      openSocket: (address: string) => mockDevice.connect(life, address),
      onReturn: () => ({ remove() {} }),
      noteLoss: () => () => {},
    },
  };
});

jest.mock('@/platform/push', () => ({
  push: {
    start: async () => undefined,
    requestToken: async () => `device ${mockDevice.pushToken}`,
    onToken() {},
    async stop() {
      // When this fails, the token stays the same and the device can still be reached under it.
      // After success `device 1` becomes `device 2`.
      if (!mockDevice.servers[0]!.isUp) throw new Error('No network');
      mockDevice.pushToken++;
    },
  },
}));

jest.mock('@/platform/keyValueStore', () => {
  const { settings } = mockDevice;
  // A write from a page that is over is dropped, though its promise still resolves. Outside any
  // page, writes go through.
  const write = async (job: () => unknown) => void (mockClock.currentLife()?.isOver || job());
  return {
    keyValueStore: {
      getItem: async (key: string) => settings.get(key) ?? null,
      setItem: (key: string, value: string) => write(() => settings.set(key, value)),
      removeItem: (key: string) => write(() => settings.delete(key)),
    },
  };
});

jest.mock('@/platform/layoutDirection', () => ({
  layoutDirection: {
    isRTL: () => mockDevice.isTurned,
    rootProps: {},
    begin() {},
    set: (isTurned: boolean) => void (mockDevice.isTurned = isTurned),
  },
}));

jest.mock('@/platform/buildSettings', () => ({
  ...jest.requireActual('@/platform/buildSettings'),
  BASE_API_URL: 'https://own.test',
}));

// Fetched with the first link, when the app's other modules are no longer at hand here.
jest.mock('@/sync/links/handleOpen', () => ({
  // Looked up at the moment of the call, because `Phone.open` sets another `handleOpen` for each
  // run.
  handleOpen: (...given: Parameters<typeof mockDevice.handleOpen>) => mockDevice.handleOpen(...given),
}));

// Puts the real module back where `around.ts` has functions that do nothing.
jest.doMock('@/lib/alert', () => jest.requireActual('@/lib/alert'));
jest.doMock('@/platform/alert', () => {
  const actual = jest.requireActual<typeof import('@/platform/alert')>('@/platform/alert');
  const showAlert: typeof actual.showAlert = (options) => {
    const { buttons = [] } = options;
    // More than one button makes it a question. Without buttons, pressing does nothing.
    mockDevice.onDialog(() => buttons.at(-1)?.onPress?.(), buttons.length > 1);
    return actual.showAlert(options);
  };
  return { ...actual, showAlert };
});

// They are costly to load and remember nothing: one copy does for all runs of the app.
for (const name of ['expo', 'typed-redux-saga', '@nozbe/watermelondb', '@react-navigation/native']) {
  // Loaded once outside the factory, so fresh module registries get this same copy.
  const shared = jest.requireActual(name);
  jest.doMock(name, () => shared);
}

/**
 * Sockets vanish without `onclose`. The push token's number and the callbacks are kept.
 */
export function emptyDevice(servers: Server[]) {
  mockDevice.servers = servers;
  mockDevice.sockets.clear();
  mockDevice.settings.clear();
  mockDevice.isTurned = false;
}

/** All connections end at once. */
export function cutOff() {
  for (const server of mockDevice.servers) server.cut();
  // Walks a copy, so that sockets opened by an `onclose` handler aren't ended in the same go.
  for (const socket of [...mockDevice.sockets]) socket.end(1006);
}
