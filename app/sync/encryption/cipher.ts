/*
 * Turns Web Crypto calls into ones that take and give what is stored and sent: JWKs for RSA keys,
 * base64 for what is encrypted. RSA-OAEP carries short texts to the holder of a private key,
 * AES-CBC longer ones between holders of a shared key. Imported keys can't be exported again, so a
 * private key that is to be kept must be kept as the JWK that generatePrivateKey returns.
 */
import { getRandomValues } from 'expo-crypto';

import { getSubtle } from '@/platform/subtle';

import {
  b64ToBuffer,
  bufferToB64,
  bufferToUtf8,
  type Bytes,
  joinVectorData,
  splitVectorData,
  utf8ToBuffer,
} from './bytes';

// Other clients read and write all this. Never change it: what was encrypted before could not be read any more.
const RSA = { name: 'RSA-OAEP', hash: 'SHA-256' };
const RSA_SIZE = { modulusLength: 2048, publicExponent: new Uint8Array([1, 0, 1]) };
const AES = 'AES-CBC';

export const randomBytes = (count: number): Bytes => getRandomValues(new Uint8Array(count));

/** The numbers that make up a key. What else is written beside them differs from client to client. */
const PUBLIC_PARTS = ['n', 'e'] as const;
const PRIVATE_PARTS = [...PUBLIC_PARTS, 'd', 'p', 'q', 'dp', 'dq', 'qi'] as const;

/**
 * Leaves out members such as alg, ext and key_ops: importKey rejects a JWK whose key_ops or ext
 * contradict the usages and extractability asked for.
 */
const pick = (key: JsonWebKey, parts: readonly (keyof JsonWebKey)[]): JsonWebKey => ({
  kty: 'RSA',
  ...Object.fromEntries(parts.map((part) => [part, key[part]])),
});

export const importPublicKey = (key: JsonWebKey): Promise<CryptoKey> =>
  getSubtle().importKey('jwk', pick(key, PUBLIC_PARTS), RSA, false, ['encrypt']);

export const importPrivateKey = (key: JsonWebKey): Promise<CryptoKey> =>
  getSubtle().importKey('jwk', pick(key, PRIVATE_PARTS), RSA, false, ['decrypt']);

/** The private key holds the public one too. */
export const publicHalf = ({ n, e }: JsonWebKey): JsonWebKey => ({
  alg: 'RSA-OAEP-256',
  e,
  ext: true,
  key_ops: ['encrypt'],
  kty: 'RSA',
  n,
});

export async function generatePrivateKey(): Promise<JsonWebKey> {
  const { privateKey } = await getSubtle().generateKey({ ...RSA, ...RSA_SIZE }, true, ['encrypt', 'decrypt']);
  return getSubtle().exportKey('jwk', privateKey);
}

/**
 * OAEP with SHA-256 and a 2048-bit key has room for 256 - 2 * 32 - 2 = 190 bytes of UTF-8; encrypt
 * rejects longer texts.
 */
export const encryptRSA = async (text: string, key: CryptoKey): Promise<string> =>
  bufferToB64(new Uint8Array(await getSubtle().encrypt(RSA, key, utf8ToBuffer(text))));

export const decryptRSA = async (text: string, key: CryptoKey): Promise<string> =>
  bufferToUtf8(await getSubtle().decrypt(RSA, key, b64ToBuffer(text)));

/** Takes 16 or 32 bytes. */
export const importAES = (bytes: Bytes): Promise<CryptoKey> =>
  getSubtle().importKey('raw', bytes, AES, false, ['encrypt', 'decrypt']);

export async function encryptAES(text: string, key: CryptoKey): Promise<string> {
  // A fresh vector for each text, so that equal texts don't give equal ciphers. Ten bytes of text
  // are padded to 16, make 32 with the vector and 44 characters in base64.
  const iv = randomBytes(16);
  const data = await getSubtle().encrypt({ name: AES, iv }, key, utf8ToBuffer(text));
  return bufferToB64(joinVectorData(iv, new Uint8Array(data)));
}

export async function decryptAES(text: string, key: CryptoKey): Promise<string> {
  const [iv, data] = splitVectorData(b64ToBuffer(text));
  return bufferToUtf8(await getSubtle().decrypt({ name: AES, iv }, key, data));
}
