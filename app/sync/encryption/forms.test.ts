/*
 * Checks that private keys, room keys and messages are written in the form that other clients
 * read, and how a room comes by its key. A fixed vector is opened with the app's code, and what
 * the app's code writes is opened with Node's own crypto, so a mistake made alike in both
 * directions would still show. The tests get their rooms from openRoom, where a plain object
 * stands for the stored key and a small hand-made client for the server.
 */
import {
  constants,
  createDecipheriv,
  createPrivateKey,
  type JsonWebKey,
  pbkdf2Sync,
  privateDecrypt,
} from 'node:crypto';
import { Refusal } from '@/platform/refusal';

import { importPrivateKey } from './cipher';
import { EncryptionRoom, type StoredKey } from './EncryptionRoom';
import { decodePrivateKey, encodePrivateKey, randomPassword } from './password';
import vector from './testVector.json';

// Made with other tools than the app's. Other clients hold to the same forms: neither side of these may ever change.

const { userId, password, E2EKey, roomKey, msg, text } = vector;
const sealed = { _id: 'm', rid: 'r', t: 'e2e', msg };

/**
 * The default object is made anew for each call, so no test sees a key that another one stored. A
 * test that passes its own object can change it later, and the room finds the change, because
 * findStored hands out that same object.
 */
async function openRoom(stored: StoredKey = { E2EKey }, client: object = {}) {
  const privateKey = JSON.parse(await decodePrivateKey(vector.private_key, password, userId));
  return new EncryptionRoom({
    context: { client } as never,
    rid: 'r',
    own: { userId, privateKey: await importPrivateKey(privateKey), publicKey: JSON.parse(vector.public_key) },
    findStored: async () => stored,
    store: async (key) => void Object.assign(stored, key),
    draft: { read: async () => null, write: async () => {} },
  });
}

/**
 * Takes base64 of a 16-byte IV followed by the ciphertext. The key's length picks the cipher: the
 * 16 bytes of a room key give aes-128-cbc, the 32 bytes derived from a password aes-256-cbc.
 */
function decryptWithNode(data: string, key: Buffer) {
  const bytes = Buffer.from(data, 'base64');
  const decipher = createDecipheriv(`aes-${key.length * 8}-cbc`, key, bytes.subarray(0, 16));
  return Buffer.concat([decipher.update(bytes.subarray(16)), decipher.final()]).toString();
}

test('reads what others wrote: the private key, the room’s key and the message', async () => {
  const room = await openRoom();
  await room.handshake();
  expect(await room.decrypt(sealed)).toEqual({ ...sealed, msg: text, e2e: 'done' });
});

test('writes what others read', async () => {
  const encoded = await encodePrivateKey('{"kty":"RSA"}', '密码 ', userId);
  // The user's id is the salt. The password goes in as UTF-8 with its blank at the end, so code
  // that trimmed it would derive another key and fail below.
  const master = pbkdf2Sync('密码 ', userId, 1000, 32, 'sha256');
  expect(encoded).toMatch(/^\{"\$binary":"[A-Za-z0-9+/]+=*"\}$/);
  expect(decryptWithNode(JSON.parse(encoded).$binary, master)).toBe('{"kty":"RSA"}');

  const outgoing = await (await openRoom()).encrypt({ _id: 'm', rid: 'r', msg: text, tmid: 'thread' });
  expect(outgoing).toMatchObject({ _id: 'm', rid: 'r', tmid: 'thread', t: 'e2e', e2e: 'pending' });
  // The first 12 characters name the key and are no part of the encrypted data, hence the cut at
  // 12 before decrypting.
  expect(outgoing.msg.slice(0, 12)).toBe(msg.slice(0, 12));
  const payload = decryptWithNode(outgoing.msg.slice(12), Buffer.from(JSON.parse(roomKey).k, 'base64url'));
  // Only the time changes from run to run. With its 13 digits of milliseconds replaced by 0, the
  // payload can be compared as exact text, the order of its fields included.
  expect(payload.replace(/\d{13}/, '0')).toBe(
    `{"_id":"m","text":"${text}","userId":"${userId}","ts":{"$date":0}}`,
  );
});

test('the first message makes a key and hands it to all members, whoever can’t take it', async () => {
  const privateKey = createPrivateKey({
    key: JSON.parse(await decodePrivateKey(vector.private_key, password, userId)) as JsonWebKey,
    format: 'jwk',
  });
  const given: Record<string, string> = {};
  const client = {
    e2eSetRoomKeyID: jest.fn(async () => {}),
    // One member has a public key that can't be used, one has none, and only the last can be
    // served. The first two must not keep the third from getting the key.
    e2eGetUsersOfRoomWithoutKey: async () => ({
      users: [
        { _id: 'broken', e2e: { public_key: '{}' } },
        { _id: 'none' },
        { _id: 'mate', e2e: { public_key: vector.public_key } },
      ],
    }),
    e2eUpdateGroupKey: async (uid: string, _rid: string, key: string) => void (given[uid] = key),
  };
  const stored: StoredKey = {};
  const room = await openRoom(stored, client);
  // Both messages start before the room has a key, so they must share the making of one: a second
  // call to e2eSetRoomKeyID would fail the next check.
  const messages = await Promise.all([room.encrypt({ msg: 'one' }), room.encrypt({ msg: 'two' })]);
  expect(client.e2eSetRoomKeyID.mock.calls).toEqual([['r', 'eyJrdHkiOiJv']]);
  expect(Object.keys(given)).toEqual(['mate']);

  const padding = { padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' };
  const key = privateDecrypt({ key: privateKey, ...padding }, Buffer.from(given.mate!.slice(12), 'base64'));
  expect(key.toString()).toMatch(
    /^\{"kty":"oct","alg":"A128CBC","k":"[\w-]{22}","ext":true,"key_ops":\["encrypt","decrypt"\]\}$/,
  );

  // After a restart the own copy opens the room again.
  const later = await openRoom(stored);
  await later.handshake();
  expect((await later.decrypt({ ...sealed, msg: messages[1]!.msg })).msg).toBe('two');
});

test('who makes a key at the same time as another member writes with that one’s', async () => {
  const stored: StoredKey = {};
  const client = {
    async e2eSetRoomKeyID() {
      // The refusal comes at once and the other member's key 100 ms later, so encrypt has to look
      // at the stored key again after it was refused.
      setTimeout(() => Object.assign(stored, { e2eKeyId: 'eyJrdHkiOiJv', E2EKey }), 100);
      throw new Refusal({ status: 400 });
    },
  };
  const { msg: cipher } = await (await openRoom(stored, client)).encrypt({ msg: 'one' });
  // This room knows the vector's key alone. It can read the message only if that was encrypted
  // with the other member's key and not with the refused one.
  const other = await openRoom();
  await other.handshake();
  expect((await other.decrypt({ ...sealed, msg: cipher })).msg).toBe('one');
});

test('a room whose key others hold is asked for once, and never given a second key', async () => {
  jest.useFakeTimers();
  const client = { e2eRequestRoomKey: jest.fn(async () => {}), e2eSetRoomKeyID: jest.fn() };
  // The copy is one for keys that the user no longer has.
  const stored: StoredKey = { e2eKeyId: 'eyJrdHkiOiJv', E2EKey: `eyJrdHkiOiJv${'A'.repeat(342)}==` };
  const room = await openRoom(stored, client);
  // The faked clock stands still, so all 20 rounds fall into one moment and may cause one request
  // in total. What can't be read comes back as the very same object, hence toBe.
  for (let count = 0; count < 20; count++) {
    await room.handshake();
    expect(await room.decrypt(sealed)).toBe(sealed);
  }
  // Sending fails rather than falling back to clear text or to a key of its own.
  await expect(room.encrypt({ msg: 'hidden' })).rejects.toThrow();
  expect(client.e2eRequestRoomKey.mock.calls).toEqual([['r', 'eyJrdHkiOiJv']]);
  expect(client.e2eSetRoomKeyID).not.toHaveBeenCalled();

  stored.E2EKey = E2EKey;
  await room.handshake();
  expect(await room.decrypt(sealed)).toMatchObject({ msg: text });
  jest.useRealTimers();
});

test('a generated password can be read, typed and told from any other', () => {
  // Left out are i, l, o, 0 and 1, which are easily taken for one another. Four groups of four
  // with three hyphens make 19 characters.
  expect(randomPassword()).toMatch(/^([a-hjkmnp-z2-9]{4}-){3}[a-hjkmnp-z2-9]{4}$/);
  expect(randomPassword()).not.toBe(randomPassword());
});
