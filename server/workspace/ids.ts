import { createHash, randomBytes } from 'node:crypto';

/** Letters and digits that can't be taken for one another. */
const ALPHABET = '23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz';
const LENGTH = 17;

function spell(bytes: Buffer): string {
  let id = '';
  for (const byte of bytes.subarray(0, LENGTH)) id += ALPHABET[byte % ALPHABET.length];
  return id;
}

export const randomId = () => spell(randomBytes(LENGTH));

/** The same id for the same parts at every start, so that clients find what they have stored. */
export const stableId = (...parts: (string | number)[]) =>
  spell(createHash('sha256').update(parts.join('\n')).digest());
