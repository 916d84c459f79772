/*
 * Puts the whole chat server together and runs it on one port. startServer plants a workspace,
 * connects calls, streams and sockets through the shared services, and sends each request to the
 * first handler that claims it. The workspace, the pretended version and the offered app are
 * variables of that function, which the test controls replace while the server runs. Code that
 * outlives a request must therefore ask for them anew. Settings that contain the port are filled
 * in only once the server listens.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { joinedRoom } from './calls/access';
import { Calls } from './calls/registry';
import { actAs } from './control/acting';
import { answerControl } from './control/control';
import { fillWithHistory, postBurst, type Burst } from './control/filling';
import { describeNews, pushPage } from './control/pushing';
import { Traffic } from './control/traffic';
import { visit, type Visit } from './control/visiting';
import { Sockets } from './ddp/sockets';
import { Streams } from './ddp/streams';
import { addAllDomains } from './domains';
import type { Services } from './domains/services';
import { hasApp, serveFile } from './http/app-files';
import { isAppPackage, type OfferedApp, SAME_APP, sendAppPackage } from './http/app-package';
import { proxyRequest, proxyUpgrade } from './http/app-proxy';
import { answerCall, isOwnCall } from './http/calls';
import { conferencePage, isConference, offerConferences } from './http/conference';
import { isSignInPage, offerIdentityProvider, signInPage } from './http/identity-provider';
import { allowCrossOrigin } from './http/request';
import { isWebApp, serveWebApp } from './http/web-app';
import { News } from './live/news';
import { presence } from './live/presence';
import { endSessions } from './live/sessions';
import { findSeed } from './seeds';
import { findPerson } from './seeds/planting';
import type { SettingValue } from './workspace/settings';

/**
 * Told as the server's version until a test pretends another, and again after a reset.
 */
const VERSION = '3.18.2';

export interface ServerOptions {
  /** 0 takes any free one. */
  port?: number;
  /** What the workspace holds at the start: "demo", "empty" or "large". */
  seed?: string;
  /** Offers the test controls under /_control/. */
  control?: boolean;
  /** Folder of the built app, or address of the bundler that serves it during development. */
  app?: string;
  /** What differs from the settings that the workspace would have by itself. */
  settings?: Record<string, SettingValue>;
  /** Takes the lines meant for whoever runs the server, such as codes that would go to a phone. */
  tell?: (line: string) => void;
}

/**
 * The port is the one really in use, also when 0 was asked for. Once stop resolves, the server has
 * closed and its connections are gone.
 */
export interface RunningServer {
  url: string;
  port: number;
  stop: () => Promise<void>;
}

/**
 * Rejects if the app's folder holds no built app or the port can't be taken.
 */
export async function startServer({
  port = 0,
  seed = 'demo',
  control = false,
  app,
  settings = {},
  tell = () => {},
}: ServerOptions = {}): Promise<RunningServer> {
  // Only text that begins with "http:" is taken as a bundler's address. Anything else must be a
  // folder.
  const bundler = app?.startsWith('http:') ? new URL(app) : undefined;
  if (app && !bundler && !hasApp(app)) throw new Error(`There is no built app (index.html) in ${app}`);

  // Kept as a variable, because a reset may name another seed, which later resets without a name
  // then plant again.
  let plant = findSeed(seed);
  // The settings given at the start are applied at every planting, so they survive a reset. Each
  // id must exist in the seed's settings.
  const plantWorkspace = () => {
    const planted = plant();
    for (const [id, value] of Object.entries(settings))
      planted.settings.set(planted.settings.get(id)!, value);
    return planted;
  };
  // A reset puts a new object here instead of emptying the old one. Functions below read the
  // variable at the time of each request, so a copy kept elsewhere would go stale.
  let workspace = plantWorkspace();
  let version = VERSION;
  // A copy, because sending the package counts down "cuts" in the object it is given, and SAME_APP
  // has to stay as it is.
  let offeredApp: OfferedApp = { ...SAME_APP };
  const calls = new Calls();
  const streams = new Streams();
  const sockets = new Sockets();
  const traffic = new Traffic(control);
  const news = new News(streams, sockets);
  const updatePresence = presence(sockets, news);
  const services: Services = {
    calls,
    streams,
    sockets,
    news,
    updatePresence,
    tell,
    // Functions instead of values, since the services are handed out once while both answers can
    // change later.
    version: () => version,
    offeredApp: () => offeredApp,
  };
  addAllDomains(services);

  const controls = {
    traffic,
    // An unknown seed name should fail before anything is replaced, so the seed is looked up
    // first. The new workspace knows nothing of the port yet and is told again. Sockets are closed
    // last, so that clients which reconnect meet the new state.
    reset: (name?: string) => {
      if (name) plant = findSeed(name);
      workspace = plantWorkspace();
      offerConferences(workspace, actual);
      offerIdentityProvider(workspace, actual);
      version = VERSION;
      offeredApp = { ...SAME_APP };
      traffic.reset();
      sockets.close();
    },
    closeSockets: () => sockets.close(),
    pretendVersion: (pretended: string) => {
      version = pretended;
    },
    offerApp: (given: Partial<OfferedApp>) => {
      // Starts from the defaults, not from the former offer: giving only a version also sets
      // "cuts" back to 0.
      offeredApp = { ...SAME_APP, ...given };
    },
    signOut: (username: string) => endSessions(services, workspace, findPerson(workspace, username)),
    changeSettings: (given: Record<string, unknown>) => {
      // Settings are changed one after the other, so those before an unknown id stay changed when
      // it throws.
      for (const [id, value] of Object.entries(given)) {
        const setting = workspace.settings.get(id);
        if (!setting) throw new Error(`There is no setting "${id}"`);
        workspace.settings.set(setting, value as SettingValue);
        // Tells connected clients of the change, which would otherwise learn of it only when they
        // ask for the settings again.
        streams.emit('stream-notify-all', 'public-settings-changed', 'updated', setting);
      }
    },
    burst: (username: string, rid: string, burst: Burst) => {
      const sender = findPerson(workspace, username);
      return postBurst(services, workspace, joinedRoom(workspace, sender, rid).room, sender, burst);
    },
    fill: (rid: string, count: number) => fillWithHistory(workspace, rid, count),
    visit: (given: Visit) => visit(services, workspace, given),
    act: (username: string, call: string, params: unknown) =>
      actAs(
        { calls, workspace, user: findPerson(workspace, username), origin: `http://localhost:${actual}` },
        call,
        params,
      ),
    // The given changes come last and can replace any part of the push, even the host.
    push: (username: string, changes: Record<string, unknown>) =>
      pushPage({
        host: `localhost:${actual}`,
        ...describeNews(workspace, findPerson(workspace, username)),
        ...changes,
      }),
  };

  // The order decides who answers. Handlers bound to a host name or a special page come before the
  // server's own calls, and the app comes last because it would take any path.
  async function answer(request: IncomingMessage, response: ServerResponse) {
    const url = addressOf(request);
    if (!url) return response.writeHead(400).end();
    if (isAppPackage(url)) return sendAppPackage(offeredApp, response);
    if (isConference(url)) return conferencePage(response);
    if (isSignInPage(workspace, request, url)) return signInPage(workspace, url, response);
    if (isWebApp(url)) return serveWebApp(response);
    // Without test controls these paths end in 404 and don't reach the app. They stand above the
    // check for "down", so a test can still bring the server back up.
    if (url.pathname.startsWith('/_control/')) {
      return control ? answerControl(controls, request, response, url) : response.writeHead(404).end();
    }
    const isOwn = isOwnCall(calls, request, url);
    // The connection is cut without any status, which a client sees as a server that can't be
    // reached.
    if (isOwn && traffic.state === 'down') return request.socket.destroy();
    // Browsers ask with OPTIONS before many calls from other origins. That question is answered
    // for any path, and without running the call.
    if (request.method === 'OPTIONS' || isOwn) allowCrossOrigin(response);
    if (request.method === 'OPTIONS') return response.writeHead(204).end();
    if (isOwn) return answerCall({ calls, traffic, workspace }, request, response, url);
    if (bundler) return proxyRequest(bundler, request, response);
    if (app) return serveFile(app, url.pathname, request, response);
    response.writeHead(404, { 'Content-Type': 'text/plain' }).end('No app is served here\n');
  }

  function upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    // An address that can't be read counts as no chat socket, and goes to the bundler if there is
    // one.
    const isChat = addressOf(request)?.pathname === '/websocket';
    // While the server plays dead, chat sockets are refused, yet those of the bundler still pass.
    if (isChat && traffic.state !== 'down') {
      sockets.accept(request, socket, head, { calls, traffic, workspace, onUserChange: updatePresence });
    } else if (!isChat && bundler) proxyUpgrade(bundler, request, socket, head);
    else socket.destroy();
  }

  const server = createServer((request, response) => {
    // A failure may come after part of the answer was sent, when no other status can be given any
    // more, so the response is cut off.
    answer(request, response).catch(() => response.destroy());
  });
  // As long as usual in front of a server. By default, a client on a busy machine finds its connection closed under a request.
  server.keepAliveTimeout = 65_000;
  // Node's close waits for open connections, and those of chat clients may stay open for as long
  // as the client likes. They are kept here so that stop can end them.
  const connections = new Set<Socket>();
  server.on('connection', (socket) => {
    connections.add(socket);
    socket.on('close', () => connections.delete(socket));
  });
  server.on('upgrade', upgrade);

  // A port that can't be taken is reported by an event and not by an exception, hence the promise
  // around it.
  await new Promise<void>((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => reject(startError(error, port)));
    server.listen(port, resolve);
  });
  // With port 0 the system picks one, so the real port is known only from here on. The controls
  // above use it too, but they run only upon a request, when it is set.
  const actual = (server.address() as AddressInfo).port;
  offerConferences(workspace, actual);
  offerIdentityProvider(workspace, actual);

  return {
    url: `http://localhost:${actual}`,
    port: actual,
    stop: () =>
      new Promise((resolve) => {
        // Closing comes first, so that no new connection slips in while the known ones are
        // destroyed. Its callback fires once the last of them is gone.
        server.close(() => resolve());
        for (const socket of connections) socket.destroy();
      }),
  };
}

/**
 * Puts the two usual reasons into words for whoever runs the server and passes other errors on
 * unchanged.
 */
function startError(error: NodeJS.ErrnoException, port: number): Error {
  if (error.code === 'EADDRINUSE') return new Error(`Port ${port} is already in use`);
  if (error.code === 'EACCES') return new Error(`Port ${port} may not be used by this account`);
  return error;
}

/** The whole address as the client wrote it, or nothing when it can't be read. */
function addressOf({ headers, url = '/' }: IncomingMessage): URL | undefined {
  try {
    // The host must be the client's, because the conference, the provider and the web application
    // are told apart by it alone.
    const address = new URL(`http://${headers.host ?? 'localhost'}${url}`);
    // The result isn't needed. A path such as "/%zz" makes a valid URL but fails here, so it gets
    // a 400 at once.
    decodeURIComponent(address.pathname);
    return address;
  } catch {
    return undefined;
  }
}
