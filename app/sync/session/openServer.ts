import { DatabaseManager } from '@/database';
import { logError } from '@/lib/log';
import { store } from '@/store';
import { connectRequest, connectSuccess, disconnect } from '@/store/actions/connect';
import { loginRequest } from '@/store/actions/login';

import { getContext, isCurrent, setContext, type ServerContext } from '../context';
import { failUnfinished } from '../messages/sendMessage';
import { getSettings } from '../settings/serverSettings';
import { followServer } from '../streams/followServer';
import { createServerContext } from './createServerContext';

/** Leaves the server that was current before: its calls are called off and its connection ends. */
export function leaveServer() {
  const previous = getContext();
  setContext(undefined);
  previous?.client.abort();
  previous?.client.disconnect();
}

/** Makes a server the current one and connects to it, without waiting for the connection. */
export function openServer(server: string, basicAuth: string | null): ServerContext {
  const present = getContext();
  if (present?.server === server) return present;
  leaveServer();
  DatabaseManager.setActiveDB(server);
  store.dispatch(connectRequest());

  const context = createServerContext(server, basicAuth, () => {
    const { token, isFromWebView } = isCurrent(context) ? store.getState().login.user : {};
    if (token) store.dispatch(loginRequest({ resume: token }, true, isFromWebView));
  });
  setContext(context);
  failUnfinished(context).catch(logError);

  const { client } = context;
  const report = (event: string, action: () => Parameters<typeof store.dispatch>[0]) =>
    client.onStreamData(event, () => {
      if (isCurrent(context)) store.dispatch(action());
    });
  report('connecting', connectRequest);
  report('connected', connectSuccess);
  report('close', () => disconnect());
  followServer(context);

  // Where the first request fails, the next connection may do better.
  client.onStreamData('connected', () => void getSettings(context));

  client.connect();
  void getSettings(context);
  return context;
}
