/*
 * Runs one server at a time for the tests and talks to it over HTTP and over its socket. A test
 * starts the server first, since calls and connections take its port; stopping it also drops the
 * sockets opened meanwhile. Socket messages are collected as they arrive, and whoever waits for an
 * answer searches that collection.
 */
import { createHash } from 'node:crypto';
import { request as send } from 'node:http';
import { WebSocket } from 'ws';
import { startServer, type RunningServer, type ServerOptions } from '.';

interface Answer {
  status: number;
  headers: Record<string, unknown>;
  body: any; // Answers differ from call to call.
}

let server: RunningServer;
const opened: WebSocket[] = [];

/**
 * The given options come last, so a test can still turn the controls off.
 */
export const start = async (options: ServerOptions = {}) => {
  server = await startServer({ control: true, ...options });
};

export async function stop() {
  // Empties the list while taking the sockets out, so the next test begins with none. Terminating
  // does not wait for a closing handshake.
  for (const socket of opened.splice(0)) socket.terminate();
  await server.stop();
}

export function call(
  name: string,
  body?: object | string,
  headers: Record<string, string> = {},
): Promise<Answer> {
  // "GET settings.oauth" goes to /api/v1/settings.oauth, while an address with a leading slash is
  // used as it stands.
  const [method, address = ''] = name.split(' ');
  const path = address.startsWith('/') ? address : `/api/v1/${address}`;
  return new Promise((resolve, reject) => {
    const request = send({ port: server.port, method, path, headers }, (response) => {
      const chunks: Buffer[] = [];
      response.on('data', (chunk) => chunks.push(chunk));
      response.on('end', () => {
        // Joined before decoding, because a character of several bytes may be split between
        // chunks.
        const text = Buffer.concat(chunks).toString();
        const isJson = String(response.headers['content-type']).startsWith('application/json');
        const { statusCode = 0 } = response;
        resolve({ status: statusCode, headers: response.headers, body: isJson ? JSON.parse(text) : text });
      });
    });
    request.on('error', reject);
    request.end(typeof body === 'object' ? JSON.stringify(body) : body);
  });
}

export async function signIn(user: string) {
  const { body } = await call('POST login', { user, password: 'halvora-demo' });
  const { userId, authToken } = body.data;
  return { userId, authToken, headers: { 'X-User-Id': userId, 'X-Auth-Token': authToken } };
}

/** A client of the socket protocol: sends, and waits for the message that answers. */
export async function connect() {
  const socket = new WebSocket(`ws://localhost:${server.port}/websocket`);
  opened.push(socket);
  const received: any[] = [];
  socket.on('message', (data) => received.push(JSON.parse(data.toString())));
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));

  // Looks from the oldest message on and removes none, so an earlier match is found again. Gives
  // up after 100 looks 10 milliseconds apart, about a second.
  const find = async (fits: (message: any) => boolean) => {
    for (let tries = 0; tries < 100; tries++) {
      const found = received.find(fits);
      if (found) return found;
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    throw new Error('No such message came');
  };
  let last = 0;
  const ask = (message: object) => {
    const id = `ddp-${++last}`;
    socket.send(JSON.stringify({ id, ...message }));
    // Results and refusals carry the id itself, but "ready" lists it in "subs".
    return find((answer) => (answer.id === id && answer.msg !== 'updated') || answer.subs?.includes(id));
  };
  const method = (name: string, ...params: unknown[]) => ask({ msg: 'method', method: name, params });
  const subscribe = (name: string, event: string) =>
    ask({ msg: 'sub', name, params: [event, { useCollection: false, args: [] }] });

  // The greeting must be answered before methods or subscriptions are sent.
  socket.send(JSON.stringify({ msg: 'connect', version: '1', support: ['1'] }));
  await find(({ msg }) => msg === 'connected');
  return { socket, find, method, subscribe };
}

export const digest = createHash('sha256').update('halvora-demo').digest('hex');
export const withPassword = (username: string) => ({
  user: { username },
  password: { digest, algorithm: 'sha-256' },
});

/** Has a colleague do something. */
export const act = async (as: string, name: string, params: unknown) => {
  const answer = await call('POST /_control/act', { as, call: name, params });
  // Throws at once, so that a test fails at its cause and not at a later expectation.
  if (answer.status !== 200) throw new Error(answer.body.error);
  return answer.body;
};
