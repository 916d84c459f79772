import { Failure, networkFailure, Unanswered } from '@/platform/failure';
import { network } from '@/platform/network';
import { Refusal } from '@/platform/refusal';
import { basicAuthHeader, belongsTo } from './credentials';
import type { DdpSocket } from './ddp/DdpSocket';
import { requestEdition } from './editionRequest';
import { parse, stringify } from './ejson';
import { BrokenOff, callRest, fetchPrivately, inTime, restAddress } from './rest';
import { SecondFactor, secondFactorHeaders } from './secondFactor';
import type { TwoFactorAnswer } from './twoFactor';
import type { ClientEnvironment, EditionRequest, Transport } from './types';

type PlainRequest = Omit<RequestInit, 'headers'> & { headers?: Record<string, string> };

export type Login = { userId: string; authToken: string };

type Options = {
  server: string;
  environment: ClientEnvironment;
  basicAuth?: string | null;
  socket: DdpSocket;
};

/** The server hands the parameters of these methods on to other users. */
const isBroadcast = (method: string) => method.startsWith('stream-');

/** Whether a call by this name leaves everything on the server as it was. */
const isQuestion = (name: string) => /^log(in|out)$|^spotlight$|(^|[.:])(get|load|generate)[A-Z]/.test(name);

/** A change may have been made although its answer never came, and the user has to look before trying again. */
const answerOf = <Reply>(name: string, call: Promise<Reply>): Promise<Reply> =>
  call.catch((error) => {
    throw error instanceof Unanswered && !isQuestion(name)
      ? new Failure('Answer_missing', `${name}: ${error.message}`)
      : error;
  });

type MethodReply = { message: string };

function readMethodReply({ message }: MethodReply): unknown {
  const { error, result } = parse(message) as { error?: unknown; result?: unknown };
  if (error) throw new Refusal(error);
  return result;
}

/** The calls to one server, with all that the server issued to this client. */
export function createTransport({ server, environment, basicAuth, socket }: Options) {
  const secondFactor = new SecondFactor(server, () => environment.user().username);
  let login: Login | undefined;
  /** By which the server's clock is ahead of the device's, once it has told. */
  let ahead: number | undefined;
  let controller = new AbortController();
  const texts = new AbortController();

  const serverHeaders = (answer?: TwoFactorAnswer) => ({
    ...network.headers,
    ...basicAuthHeader(basicAuth),
    ...secondFactorHeaders(answer),
  });

  const call = <Reply>(
    method: 'GET' | 'POST' | 'DELETE',
    address: string,
    body: object | undefined,
    answer: TwoFactorAnswer | undefined,
    limit?: number,
    { signal } = controller,
  ) => {
    const hadLine = socket.isOpen;
    return socket
      .watch(
        callRest<Reply>({
          method,
          address,
          body,
          headers: {
            ...serverHeaders(answer),
            ...(login && { 'X-Auth-Token': login.authToken, 'X-User-Id': login.userId }),
          },
          signal,
          limit,
          onDated: (time) => void (ahead = time - Date.now()),
        }),
      )
      .catch((error) => {
        // Not answered at all, it says nothing about the socket yet.
        if (error instanceof Failure) socket.probe();
        // Without a line nothing went out.
        throw error instanceof BrokenOff && !hadLine ? networkFailure(error.message) : error;
      });
  };

  /** Servers refuse some calls with a status of success. These fail like the others. */
  const callStrictly: typeof call = async <Reply>(...args: Parameters<typeof call>) => {
    const data = await call<Reply & { success?: boolean }>(...args);
    if (data?.success === false) throw new Refusal({ status: 200, data });
    return data;
  };

  const makePost =
    (getController: () => AbortController) =>
    <Reply>(endpoint: string, body?: object, limit?: number) =>
      secondFactor.run((answer) => {
        const address = restAddress(server, endpoint);
        return answerOf(endpoint, callStrictly<Reply>('POST', address, body, answer, limit, getController()));
      });

  const transport: Transport = {
    server,
    environment,

    get: (endpoint, query, limit) =>
      callStrictly('GET', restAddress(server, endpoint, query), undefined, secondFactor.latest, limit),
    plainPost: (endpoint, body, limit) =>
      answerOf(
        endpoint,
        callStrictly('POST', restAddress(server, endpoint), body, secondFactor.latest, limit),
      ),
    del: (endpoint, body) =>
      answerOf(endpoint, callStrictly('DELETE', restAddress(server, endpoint), body, secondFactor.latest)),

    post: makePost(() => controller),
    postText: makePost(() => texts),

    methodCall: <Result>(method: string, ...params: unknown[]) =>
      secondFactor.run((answer) => {
        const given = [...params, (!isBroadcast(method) && answer) || ''];
        return answerOf(method, socket.call(method, given) as Promise<Result>);
      }),

    methodCallWrapper: <Result>(method: string, ...params: unknown[]) => {
      if (environment.settings().API_Use_REST_For_DDP_Calls !== true) {
        return transport.methodCall<Result>(method, ...params);
      }
      const address = restAddress(server, `method.call/${method}`);
      const body = { message: stringify({ method, params }) };
      return secondFactor.run(
        async (answer) =>
          readMethodReply(await answerOf(method, call<MethodReply>('POST', address, body, answer))) as Result,
      );
    },

    editionRequest: <Reply>(options: EditionRequest) =>
      options.auth
        ? secondFactor.run((answer) => requestEdition<Reply>(server, options, secondFactorHeaders(answer)))
        : requestEdition<Reply>(server, options),
  };

  /** What may go along to an address: what the server issued only to its own. */
  const headersTo = (address: string, answer?: TwoFactorAnswer): Record<string, string> =>
    belongsTo(server, address) ? serverHeaders(answer) : { ...network.headers };

  return {
    transport,
    secondFactor,
    /** For pictures and files. They may be redirected anywhere, so the second factor stays here. */
    headersFor: (address: string) => headersTo(address),

    get login() {
      return login;
    },
    setLogin(given: Login | undefined) {
      login = given;
    },

    /** What its clock shows now, or the device's where the server doesn't say. */
    serverTime: () => Date.now() + (ahead ?? 0),

    /** Reads what a server tells everyone, as JSON: the login doesn't go along. */
    getPublic: <Reply>(address: string, limit?: number) =>
      callRest<Reply>({
        method: 'GET',
        address,
        headers: headersTo(address, secondFactor.latest),
        signal: controller.signal,
        limit,
      }),

    /** A plain request for a change, with whatever is answered. The login headers are the caller's to add. */
    fetch: (address: string, { headers, ...options }: PlainRequest) => {
      const request = async (signal: AbortSignal) => {
        const response = await fetchPrivately(address, {
          ...options,
          headers: { ...headers, ...headersTo(address, secondFactor.latest) },
          signal,
        });
        return { ok: response.ok, text: await response.text() };
      };
      return answerOf('fetch', inTime(request, { signal: controller.signal }));
    },

    abort() {
      controller.abort();
      controller = new AbortController();
    },
    abortTexts: () => texts.abort(),
  };
}

export type ServerCalls = ReturnType<typeof createTransport>;
