import { requestInteraction } from './appInteraction';
import { TIMINGS, type Timings, socketAddress } from './ddp/connection';
import { DdpSocket, type Subscription } from './ddp/DdpSocket';
import { createLogin } from './login';
import { bindOperations } from './operations';
import { createTransport } from './transport';
import type { ClientEnvironment } from './types';

export type { Subscription };

export type ChatClientOptions = {
  /** The completed address. */
  server: string;
  environment: ClientEnvironment;
  /** The user and password that the address was typed with, in Base64. */
  basicAuth?: string | null;
  /**
   * A connection is open on which nobody is logged in: at the first one, and whenever an earlier login can't be
   * renewed. Otherwise the client logs in again by itself.
   */
  onConnected?(): void;
  timings?: Partial<Timings>;
};

const USER_EVENTS = [
  'message',
  'otr',
  'webrtc',
  'notification',
  'rooms-changed',
  'subscriptions-changed',
  'uiInteraction',
  'e2ekeyRequest',
  'userData',
];

/** Everything the app does with one server. Made for it when it is chosen, and dropped with it. */
export function createChatClient(options: ChatClientOptions) {
  const { server, basicAuth, onConnected = () => {}, timings } = options;
  let typedName: string | undefined;
  const environment: ClientEnvironment = {
    ...options.environment,
    // During a login only the typed name is known. The server needs it to send a code by e-mail.
    user() {
      const user = options.environment.user();
      return user.username ? user : { ...user, username: typedName };
    },
  };

  const socket = new DdpSocket({
    address: socketAddress(server),
    headers: () => calls.headersFor(server),
    timings: { ...TIMINGS, ...timings },
    onConnected,
  });
  const calls = createTransport({ server, environment, basicAuth, socket });
  const login = createLogin({ calls, socket, onNamed: (name) => (typedName = name) });

  const subscribe = (stream: string, event?: string, ...args: unknown[]) =>
    socket.subscribe(stream, [event ?? null, { useCollection: false, args }]);

  return {
    ...bindOperations(calls.transport),
    ...calls.transport,
    ...login,

    /** Opens the live connection and keeps it up until `disconnect`. */
    connect: () => socket.start(),
    disconnect: () => socket.stop(),
    /** For the app's return to the foreground: the network may be another one by now, and phones don't tell. */
    checkAndReopen() {
      socket.checkAndReopen();
      socket.probe();
    },
    /** Calls off every request under way, save for texts; each rejects with `Cancelled`. */
    abort: calls.abort,
    /** For the end of the session: what was written in it reaches the server no more. */
    abortTexts: calls.abortTexts,

    serverTime: calls.serverTime,
    getPublic: calls.getPublic,
    /** For the views that load the server's pictures. */
    headersFor: calls.headersFor,
    requestInteraction: (appId: string, interaction: object) => requestInteraction(calls, appId, interaction),

    /** Hears a stream or collection, or "connecting", "connected", "login", "back" and "close". */
    onStreamData: (name: string, handler: (message: unknown) => void) => socket.on(name, handler),

    /** Answers once the server tells of it, or has refused it for good. Either is asked for anew on every connection. */
    subscribe,
    subscribeRoom: (rid: string, ...args: unknown[]) =>
      Promise.all([
        subscribe('stream-room-messages', rid, ...args),
        subscribe('stream-notify-room', `${rid}/typing`, ...args),
        subscribe('stream-notify-room', `${rid}/deleteMessage`, ...args),
      ]),
    subscribeNotifyUser: () =>
      Promise.all(
        USER_EVENTS.map((event) =>
          subscribe('stream-notify-user', `${calls.login?.userId ?? ''}/${event}`, false),
        ),
      ),
  };
}

export type ChatClient = ReturnType<typeof createChatClient>;
