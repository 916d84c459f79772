/*
 * Turns HTTP upgrade requests into sessions and keeps the set of open ones, so that other code can
 * reach clients by user or by login token.
 */
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { Session, type SessionContext } from './session';

const LARGEST_MESSAGE = 1024 * 1024;

/** The open sockets of all clients. */
export class Sockets {
  /**
   * Opens no port of its own; the upgrades are handed to accept. A larger message makes ws close
   * the connection.
   */
  private server = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE });
  private sessions = new Set<Session>();

  accept(request: IncomingMessage, socket: Duplex, head: Buffer, context: SessionContext) {
    this.server.handleUpgrade(request, socket, head, (client) => {
      const session = new Session(client, request, context);
      this.sessions.add(session);
      // Runs after the session's own close handler, which was added first and has signed the user
      // out by then.
      client.on('close', () => this.sessions.delete(session));
    });
  }

  /** The open sessions of one user. */
  of(userId: string): Session[] {
    return [...this.sessions].filter(({ user }) => user?._id === userId);
  }

  send(userId: string, message: Record<string, unknown>) {
    for (const session of this.of(userId)) session.send(message);
  }

  /** Cuts every socket, or those signed in with one token. */
  close(token?: string) {
    for (const session of this.sessions) {
      if (token === undefined || session.token === token) session.close();
    }
  }
}
