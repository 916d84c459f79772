import { randomString } from '@/lib/randomString';
import { getSubtle } from '@/platform/subtle';

import { utf8ToBuffer } from './bytes';
import { decryptAES, encryptAES, importAES } from './cipher';

/** Without those that are taken for one another. */
const LETTERS = 'abcdefghjkmnpqrstuvwxyz23456789';

/** In groups, for whoever copies it by hand. */
export const randomPassword = () => Array.from({ length: 4 }, () => randomString(4, LETTERS)).join('-');

/** The key that a user's password makes. */
export async function generateMasterKey(password: string, userId: string): Promise<CryptoKey> {
  const key = await getSubtle().importKey('raw', utf8ToBuffer(password), 'PBKDF2', false, ['deriveBits']);
  const derivation = { name: 'PBKDF2', hash: 'SHA-256', salt: utf8ToBuffer(userId), iterations: 1000 };
  return importAES(new Uint8Array(await getSubtle().deriveBits(derivation, key, 256)));
}

/** The form in which the server keeps the private key: it can't read it. */
export async function encodePrivateKey(text: string, password: string, userId: string): Promise<string> {
  const $binary = await encryptAES(text, await generateMasterKey(password, userId));
  return JSON.stringify({ $binary });
}

/** With a wrong password it fails, or answers what is no key. */
export async function decodePrivateKey(encoded: string, password: string, userId: string): Promise<string> {
  const { $binary } = JSON.parse(encoded);
  return decryptAES($binary, await generateMasterKey(password, userId));
}
