import { installTestNetwork } from '@/client/testNetwork';
import { endTimers } from '@/lib/testTimers';
import { rootWatcher } from '@/shell/watchers';
import { store, watch } from '@/store';
import { ROOT_INSIDE, ROOT_OUTSIDE } from '@/store/actions/app';
import { loginRequest, logout } from '@/store/actions/login';
import { selectServerRequest } from '@/store/actions/server';

import { startServer, type RunningServer } from '../../server';
import { getContext, type ServerContext } from './context';
import { leaveServer } from './session/openServer';
import { readUserId } from './session/storedSession';
import { logIn as enter, wantLogin } from './session/wantedLogin';

// For tests of a whole session against a real server, in Node's environment. To be imported first.

jest.mock('@/platform/secretStore', () => {
  const kept = new Map<string, string>();
  return {
    secretStore: {
      get: async (key: string) => kept.get(key) ?? null,
      set: async (key: string, value: string) => void kept.set(key, value),
      remove: async (key: string) => void kept.delete(key),
    },
  };
});

jest.mock('@/platform/files', () => require('./testFiles'));
jest.mock('@/platform/mediaCache', () => ({ mediaCache: { clear: async () => {} } }));

const { requestsEnded } = installTestNetwork();
const watchers = watch(rootWatcher);

const servers: RunningServer[] = [];

/** A server that ends with the test file. */
export async function openTestServer(): Promise<string> {
  const server = await startServer({ control: true });
  servers.push(server);
  return server.url;
}

afterAll(async () => {
  // Nothing may go on after the tests: neither what the watchers wait for, nor what hears of a request's end.
  watchers.cancel();
  leaveServer();
  await Promise.all(servers.map((server) => server.stop()));
  await requestsEnded();
  endTimers();
});

/** Generous, for busy machines, yet shorter than a test may take: one that fails tells what it waited for. */
export async function until(check: () => unknown) {
  const end = Date.now() + 60_000;
  while (!(await check())) {
    if (Date.now() > end) throw new Error(`Waited in vain for ${check}`);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}

export async function logIn(url: string, user = 'demo'): Promise<ServerContext> {
  store.dispatch(selectServerRequest(url));
  await until(() => getContext()?.server === url && store.getState().server.connected);
  enter(wantLogin(), loginRequest({ user, password: 'halvora-demo' }));
  await until(async () => store.getState().app.root === ROOT_INSIDE && (await readUserId(url)));
  return getContext()!;
}

/** Each logout leads on to the next server on which a test has left somebody logged in. */
export async function logOutEverywhere() {
  const root = () => store.getState().app.root;
  while (root() !== ROOT_OUTSIDE) {
    const left = getContext();
    store.dispatch(logout());
    // A logout that the test had begun may have left the server already.
    await until(() => root() === ROOT_OUTSIDE || (root() === ROOT_INSIDE && getContext() !== left));
  }
}

async function control<Answer>(url: string, action: string, body?: object): Promise<Answer> {
  const [method, path] = action.split(' ');
  const response = await fetch(`${url}/_control/${path}`, { method, body: body && JSON.stringify(body) });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.error);
  return answer;
}

type Rule = { call: string; status?: number; body?: object | string; delay?: number; times?: number };

/** Has calls answered late, or by a given answer. */
export const disturb = (url: string, ...rules: Rule[]) => control(url, 'POST rules', { rules });

/** What the server answers to a login that it has ended. */
export const LOGGED_OUT = {
  call: 'POST login',
  status: 401,
  body: { status: 'error', message: "You've been logged out by the server. Please log in again." },
};

/** Has all calls answered as they should be again, and at once those that a delay holds up. */
export const calm = (url: string) => control(url, 'DELETE rules');

/** Cuts the server off for a moment or until told otherwise, or brings it back. */
export const turn = (url: string, action: 'close' | 'down' | 'restore') =>
  control(url, 'POST sockets', { action });

export const changeSettings = (url: string, settings: object) => control(url, 'POST settings', settings);

/** Lets another user do something. */
export const act = <Answer = unknown>(url: string, as: string, call: string, params: object) =>
  control<Answer>(url, 'POST act', { as, call, params });

/** By name, each call to the server since this was last asked. */
export async function takeCalls(url: string): Promise<string[]> {
  const log = await control<{ call: string }[]>(url, 'GET log');
  await control(url, 'DELETE log');
  return log.map(({ call }) => call);
}

/** What the server was given with each call of that name. */
export async function getCalls(url: string, name: string): Promise<Record<string, string>[]> {
  const log = await control<{ call: string; params: Record<string, string> }[]>(url, 'GET log');
  return log.filter(({ call }) => call === name).map(({ params }) => params);
}
