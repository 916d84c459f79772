import { getRandomValues } from 'expo-crypto';

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Ids and login tokens are made with this, so it draws from the secure source. */
export function randomString(length: number, alphabet = ALPHABET): string {
  // Bytes from here up would make the first letters likelier than the rest.
  const fairLimit = 256 - (256 % alphabet.length);
  let text = '';
  while (text.length < length) {
    for (const byte of getRandomValues(new Uint8Array(length - text.length))) {
      if (byte < fairLimit) text += alphabet[byte % alphabet.length];
    }
  }
  return text;
}

/** In the form in which the operator's web pages know their screens. */
export const randomId = (): string =>
  randomString(31, '0123456789abcdef').replace(/^(.{7})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
