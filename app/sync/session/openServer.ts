import { logError } from '@/lib/log';
import { network } from '@/platform/network';
import { store } from '@/store';
import { connectRequest, connectSuccess, disconnect } from '@/store/actions/connect';
import { loginRequest } from '@/store/actions/login';

import { getContext, isCurrent, leaveContext, setContext, type ServerContext } from '../context';
import { failUnfinished, followOtherPages } from '../messages/unfinished';
import { forgetSettings, getSettings } from '../settings/serverSettings';
import { followServer } from '../streams/followServer';
import { watchForBlock } from './blockedConnection';
import { catchUp } from './catchUp';
import { createServerContext } from './createServerContext';
import { finishLogouts } from './endedSessions';

/** Leaves the server that was current before: its calls are called off and its connection ends. */
export function leaveServer() {
  const previous = leaveContext();
  previous?.client.abort();
  previous?.client.disconnect();
}

/** Makes a server the current one and connects to it, without waiting for the connection. */
export function openServer(server: string, basicAuth: string | null): ServerContext {
  const present = getContext();
  if (present?.server === server) return present;
  leaveServer();
  store.dispatch(connectRequest());

  const resume = () => {
    const { token, isFromWebView } = isCurrent(context) ? store.getState().login.user : {};
    if (token) store.dispatch(loginRequest({ resume: token }, true, isFromWebView));
  };
  const context = createServerContext(server, basicAuth, resume);
  setContext(context);
  failUnfinished(context).catch(logError);

  const { client } = context;
  let leaveLost: (() => void) | undefined;
  client.onStreamData('close', () => (leaveLost ??= network.noteLoss()));
  // Ahead of all who ask the server for something then.
  client.onStreamData('connected', () => {
    leaveLost?.();
    leaveLost = undefined;
  });

  const report = (event: string, action: () => Parameters<typeof store.dispatch>[0]) =>
    client.onStreamData(event, () => {
      if (isCurrent(context)) store.dispatch(action());
    });
  report('connecting', connectRequest);
  report('connected', connectSuccess);
  report('close', () => disconnect());
  followServer(context);
  watchForBlock(context, { server, basicAuth });

  // A login under way ends in the same moment, once the user is let in.
  const isInside = () => isCurrent(context) && store.getState().login.isAuthenticated;
  followOtherPages(context, () => isInside() && store.getState().server.connected);
  // After all who take note of the new connection.
  client.onStreamData('login', () => queueMicrotask(() => isInside() && catchUp(context)));
  client.onStreamData('back', () => {
    forgetSettings(context);
    if (isInside()) catchUp(context);
    else if (!store.getState().login.isFetching) resume();
  });

  client.onStreamData('close', () => forgetSettings(context));
  // Where the first request fails, the next connection may do better. After a login the new values are asked for once the
  // server tells of changes again.
  client.onStreamData('connected', () => isInside() || void getSettings(context));
  client.onStreamData('connected', finishLogouts);

  client.connect();
  void getSettings(context);
  return context;
}
