import type { User } from '@/store/types';

/** What a client needs to know of the app's state, always that of its own server. */
export type ClientEnvironment = {
  settings(): Record<string, unknown>;
  version(): string | null;
  user(): Partial<User>;
};

/** What a server tells of a stream, as far as anybody reads it. */
export type StreamMessage = { msg?: string; fields?: { eventName?: string; args?: unknown[] } };

/** The ways of calling a server that the named operations build on. */
export type Transport = {
  /** The completed address, which is the server's identity. */
  readonly server: string;
  readonly environment: ClientEnvironment;

  /** Plain REST calls below /api/v1/. A refusal rejects with {status, data}. */
  get<Reply>(endpoint: string, query?: object, limit?: number): Promise<Reply>;
  plainPost<Reply>(endpoint: string, body?: object, limit?: number): Promise<Reply>;
  del<Reply>(endpoint: string, body?: object): Promise<Reply>;

  /**
   * With the prompt for a second factor where the server asks for one; rejects with `Cancelled` without it. What the server
   * hasn't answered after `limit` milliseconds is called off, and fails like a request without a network.
   */
  post<Reply>(endpoint: string, body?: object, limit?: number): Promise<Reply>;
  /** Like `post`, for what the user has written: leaving the server doesn't call it off. */
  postText<Reply>(endpoint: string, body?: object, limit?: number): Promise<Reply>;
  methodCall<Result>(method: string, ...params: unknown[]): Promise<Result>;
  /** A server method over whichever way the server wants it. */
  methodCallWrapper<Result>(method: string, ...params: unknown[]): Promise<Result>;

  /**
   * The operator's extensions of the chat server, with their own time limit and failure texts. With a login it asks for a
   * second factor like `post`.
   */
  editionRequest<Reply>(options: EditionRequest): Promise<Reply>;
};

export type EditionRequest = {
  /** Below /api/v1/. */
  path: string;
  method?: 'GET' | 'POST';
  body?: object;
  auth?: { token: string; uid: string };
  /** In milliseconds, where the server may take longer than usual. */
  limit?: number;
  /** It changes something for good: without an answer nobody knows whether it has. */
  isFinal?: boolean;
};
