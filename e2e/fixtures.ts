import { test as base } from '@playwright/test';

import { WEB_BUILD } from '../scripts/buildWeb';
import { startServer } from '../server';

export type Call = {
  via: 'rest' | 'ddp' | 'http';
  call: string;
  params?: Record<string, unknown>;
  headers: Record<string, string>;
  user?: string;
};

export type ChatServer = {
  url: string;
  control<Answer = unknown>(method: string, path: string, body?: object): Promise<Answer>;
  /** What has been called since the start, or of it what has this name. */
  log(call?: string): Promise<Call[]>;
  /** Calls as another device of that account would. */
  act<Answer = unknown>(as: string, call: string, params?: unknown): Promise<Answer>;
  /** The room that an account shares with "demo" alone. */
  findConversation(as: string): Promise<string>;
  /** Writes from that account to "demo". */
  writeAs(as: string, msg: string): Promise<{ _id: string; rid: string }>;
};

type Fixtures = { server: ChatServer; pageErrors: string[] };

/** How a test reaches a running server. */
export function chatServer(url: string): ChatServer {
  const control: ChatServer['control'] = async (method, path, body) => {
    const response = await fetch(`${url}/_control/${path}`, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${method} ${path}: ${response.status}`);
    const text = await response.text();
    return text && JSON.parse(text);
  };
  const act: ChatServer['act'] = (as, call, params) => control('POST', 'act', { as, call, params });
  const findConversation = async (as: string) => {
    const { room } = await act<{ room: { _id: string } }>(as, 'POST im.create', { username: 'demo' });
    return room._id;
  };
  return {
    url,
    control,
    act,
    findConversation,
    async log(name) {
      const calls = await control<Call[]>('GET', 'log');
      return name ? calls.filter(({ call }) => call === name) : calls;
    },
    async writeAs(as, msg) {
      const message = { rid: await findConversation(as), msg };
      const sent = await act<{ message: { _id: string; rid: string } }>(as, 'POST chat.sendMessage', {
        message,
      });
      return sent.message;
    },
  };
}

/** Safari opens a window only while it handles a press. Chromium would still do so seconds later. */
function refuseLateWindows() {
  const open = window.open.bind(window);
  window.open = (...args) => {
    if (window.event instanceof UIEvent) return open(...args);
    reportError(new Error(`A window was opened after the press: ${args[0]}`));
    return null;
  };
}

/** Each worker has a chat server of its own, and each test a fresh workspace on it. */
export const test = base.extend<Fixtures, { runningServer: ChatServer }>({
  runningServer: [
    async ({}, use) => {
      const { url, stop } = await startServer({ port: 0, control: true, app: WEB_BUILD });
      await use(chatServer(url));
      await stop();
    },
    { scope: 'worker' },
  ],

  server: async ({ runningServer, browser }, use) => {
    // A page that the last test left open would log in again.
    await Promise.all(browser.contexts().map((context) => context.close()));
    await runningServer.control('POST', 'reset', { seed: 'demo' });
    await use(runningServer);
  },

  baseURL: async ({ server }, use) => use(server.url),

  /** What went wrong unnoticed in the page: each test must leave it empty. */
  pageErrors: [
    async ({ page }, use) => {
      const errors: string[] = [];
      page.on('pageerror', (error) => {
        // Like the app, it takes nothing called off for a fault: a browser says so of a sound that is stopped as it begins.
        if (error.name !== 'AbortError') errors.push(error.stack || String(error));
      });
      // Also in the windows that it opens.
      page.context().on('console', (message) => {
        if (message.text().includes('Content Security Policy')) errors.push(message.text());
      });
      await page.context().addInitScript(refuseLateWindows);
      await use(errors);
      base.expect(errors).toEqual([]);
    },
    { auto: true },
  ],
});

export const { expect } = test;
