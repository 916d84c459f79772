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

  issue(userId: string): string {
    const text = userId + randomId().slice(0, NONCE);
    return text + sign(text);
  }

  /** Id of the user a token was issued to, unless it was forged or revoked. */
  holder(token: string): string | undefined {
    if (this.revoked.has(token) || Buffer.byteLength(token) !== ID + NONCE + SIGNATURE) return undefined;
    const text = token.slice(0, ID + NONCE);
    const genuine = timingSafeEqual(Buffer.from(sign(text)), Buffer.from(token.slice(ID + NONCE)));
    return genuine ? text.slice(0, ID) : undefined;
  }

  revoke(token: string) {
    this.revoked.add(token);
  }
}
