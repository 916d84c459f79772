import { b64ToBuffer, bufferToB64, bufferToB64URI, utf8ToBuffer } from './bytes';
import { decryptRSA, encryptRSA, importAES, importPublicKey, randomBytes } from './cipher';

export type RoomKey = { id: string; text: string; aes: CryptoKey };

/** All that is encrypted for a room begins with the id of its key. */
export const ID_LENGTH = 12;

/** The id is how the key's text begins: those that one client makes have all the same. */
async function readRoomKey(text: string): Promise<RoomKey> {
  const id = bufferToB64(utf8ToBuffer(text)).slice(0, ID_LENGTH);
  return { id, text, aes: await importAES(b64ToBuffer(JSON.parse(text).k)) };
}

export const makeRoomKey = () =>
  readRoomKey(
    JSON.stringify({
      kty: 'oct',
      alg: 'A128CBC',
      k: bufferToB64URI(randomBytes(16)),
      ext: true,
      key_ops: ['encrypt', 'decrypt'],
    }),
  );

/** The copy of a key that only the owner of a public key can read. */
export const wrapKey = async ({ id, text }: Pick<RoomKey, 'id' | 'text'>, publicKey: JsonWebKey) =>
  id + (await encryptRSA(text, await importPublicKey(publicKey)));

export const unwrapKey = async (wrapped: string, privateKey: CryptoKey) =>
  readRoomKey(await decryptRSA(wrapped.slice(ID_LENGTH), privateKey));
