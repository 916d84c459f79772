import { network } from '@/platform/network';
import { parse, stringify } from '../ejson';

export const TIMINGS = {
  /** Between two pings. A connection that brings nothing for twice as long is given up. */
  ping: 20_000,
  /** How often silence is looked for. */
  check: 10_000,
  /** For the server's first answer, and for a login to get through. */
  limit: 20_000,
  /** For the answer to a method, as by REST. Somebody may wait for it with the screen covered. */
  answer: 60_000,
  /** A call that waits longer may do so because the line is dead. */
  patience: 4000,
  /** From a failed attempt to the next; also the least time between the starts of two. */
  retry: 10_000,
};
export type Timings = typeof TIMINGS;

/** Codes that tell the server why a client closes. */
export const LEFT = 4000;
export const REPLACED = 4001;

export const socketAddress = (server: string) => `${server.replace(/^http/, 'ws')}/websocket`;

export type Message = { msg: string; id?: string; collection?: string; [field: string]: unknown };

type Options = {
  address: string;
  headers: Record<string, string>;
  timings: Timings;
  onSend(): void;
  onMessage(message: Message): void;
  /** The server has answered the handshake. */
  onOpen(): void;
  /** The last that is heard of this connection. */
  onEnd(code: number): void;
};

export type Connection = {
  readonly isOpen: boolean;
  /** False when the server has been silent for too long. */
  isAlive(): boolean;
  send(message: Message): void;
  close(code: number): void;
};

const HANDSHAKE = { msg: 'connect', version: '1', support: ['1', 'pre2', 'pre1'] };

function read(frame: unknown): Message | undefined {
  try {
    const message = parse(String(frame)) as Message | null;
    return typeof message?.msg === 'string' ? message : undefined;
  } catch {
    return undefined;
  }
}

/** One WebSocket from its opening to its end. Whatever ends it, no timer or listener of it stays. */
export function openConnection(options: Options): Connection {
  const { address, headers, timings, onSend, onMessage, onOpen, onEnd } = options;
  const socket = network.openSocket(address, headers);
  let isOpen = false;
  let lastSign = Date.now();
  let timers: ReturnType<typeof setInterval>[] = [];
  const limit = setTimeout(() => close(REPLACED), timings.limit);

  // A sign from a time to come is from before the clock was set back, and says nothing.
  const isAlive = () => Math.abs(Date.now() - lastSign) <= 2 * timings.ping;

  function send(message: Message) {
    onSend();
    socket.send(stringify(message));
  }

  function end(code: number) {
    isOpen = false;
    clearTimeout(limit);
    timers.forEach(clearInterval);
    socket.onopen = socket.onmessage = socket.onclose = null;
    onEnd(code);
  }

  function close(code: number) {
    socket.onclose = null;
    socket.close(code);
    end(code);
  }

  function handleConnected() {
    isOpen = true;
    clearTimeout(limit);
    timers = [
      setInterval(() => send({ msg: 'ping' }), timings.ping),
      setInterval(() => isAlive() || close(REPLACED), timings.check),
    ];
    onOpen();
  }

  socket.onopen = () => send(HANDSHAKE);
  // Every failure ends in a close. This stays, since some systems throw an error that nobody hears.
  socket.onerror = () => {};
  socket.onclose = ({ code }) => end(code);
  socket.onmessage = ({ data }) => {
    lastSign = Date.now();
    const message = read(data);
    if (!message) return;
    if (message.msg === 'ping') send({ msg: 'pong' });
    onMessage(message);
    if (message.msg === 'connected' && !isOpen) handleConnected();
  };

  return {
    get isOpen() {
      return isOpen;
    },
    isAlive,
    send,
    close,
  };
}
