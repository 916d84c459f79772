import { createHmac, timingSafeEqual } from 'node:crypto';
import { randomId } from './ids';

/**
 * Login tokens: the user's id, a random part and a signature over both. Nothing has to be stored to know
 * them again, so a client stays signed in when the server restarts. The key is no secret, like the demo
 * passwords: this server keeps no one's real data.
 */
const KEY = 'halvora-local-server';
const ID = 17;
const NONCE = 8;
const SIGNATURE = 18;

const sign = (text: string) => createHmac('sha256', KEY).update(text).digest('base64url').slice(0, SIGNATURE);

export class Tokens {
  private revoked = new Set<string>();
  /** After all tokens of a user were revoked: those that count again. */
  private remaining = new Map<string, Set<string>>();

  issue(userId: string): string {
    const text = userId + randomId().slice(0, NONCE);
    const token = text + sign(text);
    this.remaining.get(userId)?.add(token);
    return token;
  }

  /** Id of the user a token was issued to, unless it was forged or revoked. */
  holder(token: string): string | undefined {
    if (this.revoked.has(token) || Buffer.byteLength(token) !== ID + NONCE + SIGNATURE) return undefined;
    const text = token.slice(0, ID + NONCE);
    const genuine = timingSafeEqual(Buffer.from(sign(text)), Buffer.from(token.slice(ID + NONCE)));
    const userId = text.slice(0, ID);
    return genuine && (this.remaining.get(userId)?.has(token) ?? true) ? userId : undefined;
  }

  revoke(token: string) {
    this.revoked.add(token);
  }

  revokeAllOf(userId: string, except?: string) {
    this.remaining.set(userId, new Set(except ? [except] : []));
  }
}
