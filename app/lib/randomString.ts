import { getRandomValues } from 'expo-crypto';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
// Bytes from here up would make the first letters likelier than the rest.
const FAIR_LIMIT = 256 - (256 % ALPHABET.length);

/** Ids and login tokens are made with this, so it draws from the secure source. */
export function randomString(length: number): string {
  let text = '';
  while (text.length < length) {
    for (const byte of getRandomValues(new Uint8Array(length - text.length))) {
      if (byte < FAIR_LIMIT) text += ALPHABET[byte % ALPHABET.length];
    }
  }
  return text;
}
