import { parse, stringify } from '@/client/ejson';
import type { UserWithoutKey } from '@/client/operations/encryptionKeys';
import { debounce } from '@/lib/debounce';
import { E2E_MESSAGE_TYPE, E2E_STATUS } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { refusalStatus } from '@/platform/refusal';

import type { ServerContext } from '../context';
import type { MessagePayload } from '../messages/types';
import { b64ToBuffer, bufferToB64, bufferToB64URI, utf8ToBuffer } from './bytes';
import {
  decryptAES,
  decryptRSA,
  encryptAES,
  encryptRSA,
  importAES,
  importPublicKey,
  randomBytes,
} from './cipher';

/** The user's own keys, as far as a room needs them. */
export type OwnKeys = { userId: string; privateKey: CryptoKey; publicKey: JsonWebKey };

/** What the server says of a room's key: the copy for this user, and whether there is one at all. */
export type StoredKey = { E2EKey?: string | null; e2eKeyId?: string | null };

type RoomKey = { id: string; text: string; aes: CryptoKey };

type Options = {
  context: ServerContext;
  rid: string;
  own: OwnKeys;
  findStored(): Promise<StoredKey>;
  store(key: StoredKey): Promise<void>;
  /** This user's copy of a key that the server may not have heard of yet. */
  draft: { read(): Promise<string | null>; write(E2EKey: string | null): Promise<void> };
};

const ID_LENGTH = 12;
const REQUEST_SPACING = 5000;
const LOOK_EVERY = 500;
const LONGEST_WAIT = 10_000;

/** The id is how the key's text begins: those that one client makes have all the same. */
async function readRoomKey(text: string): Promise<RoomKey> {
  const id = bufferToB64(utf8ToBuffer(text)).slice(0, ID_LENGTH);
  return { id, text, aes: await importAES(b64ToBuffer(JSON.parse(text).k)) };
}

const makeRoomKey = () =>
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
const wrapKey = async ({ id, text }: RoomKey, publicKey: JsonWebKey) =>
  id + (await encryptRSA(text, await importPublicKey(publicKey)));

/** The server has said no, as against one that could not be heard. */
const isRefusal = (error: unknown) => (refusalStatus(error) ?? 500) < 500;

async function decryptText(text: string, { aes }: RoomKey): Promise<string> {
  const payload = parse(await decryptAES(text.slice(ID_LENGTH), aes)) as { text?: unknown };
  if (typeof payload.text !== 'string') throw new Error('An encrypted message holds no text');
  return payload.text;
}

/** One encrypted room: its key, and what is written and read with it. */
export class EncryptionRoom {
  private key?: RoomKey;
  private attempt?: Promise<void>;
  private creation?: Promise<void>;
  /** The room has a key, which nobody has handed over yet. */
  isWaiting = false;
  private isAsking = false;
  /** However many messages wait for the key, the others are asked once. */
  private readonly requestKey = debounce(
    (keyId: string) => {
      // Without a connection a request is held back until there is one, and no other may follow on its heels.
      if (this.isAsking) return;
      this.isAsking = true;
      const { context, rid } = this.options;
      const end = () => void (this.isAsking = false);
      context.client.e2eRequestRoomKey(rid, keyId).then(() => setTimeout(end, REQUEST_SPACING), end);
    },
    REQUEST_SPACING,
    true,
  );

  constructor(private readonly options: Options) {}

  get isReady() {
    return this.key !== undefined;
  }

  /** Fetches the key if it is to be had, else asks the other members for it. Who comes meanwhile waits for the same. */
  async handshake(): Promise<void> {
    if (this.key) return;
    this.attempt ??= this.findKey()
      .catch(logError)
      .finally(() => (this.attempt = undefined));
    await this.attempt;
  }

  private async findKey() {
    const { findStored, draft } = this.options;
    const { E2EKey, e2eKeyId } = await findStored();
    // A copy that was made for keys which the user has replaced since is as good as none.
    if (E2EKey) await this.importKey(E2EKey).catch(logError);
    this.isWaiting = !this.key && !!e2eKeyId;
    if (this.isWaiting) this.requestKey(e2eKeyId!);
    if (this.key && E2EKey === (await draft.read())) void this.shareFirst(this.key);
  }

  private async importKey(wrapped: string) {
    this.key = await this.unwrapKey(wrapped);
  }

  private unwrapKey = async (wrapped: string) =>
    readRoomKey(await decryptRSA(wrapped.slice(ID_LENGTH), this.options.own.privateKey));

  private async createKey() {
    const { context, rid, own, findStored, store, draft } = this.options;
    const { E2EKey, e2eKeyId } = await findStored();
    // A second key would shut out everybody who holds the first.
    if (E2EKey || e2eKeyId) throw new Error('The key of the room is not at hand');
    // Whether the server has taken it the last time is not known.
    const former = await draft.read();
    const key = former ? await this.unwrapKey(former) : await makeRoomKey();
    const copy = former ?? (await wrapKey(key, own.publicKey));
    if (!former) await draft.write(copy);
    try {
      await context.client.e2eSetRoomKeyID(rid, key.id);
    } catch (error) {
      if (former || !isRefusal(error)) throw error;
      // Someone else's key is the room's, and on its way to all members.
      await draft.write(null);
      if (await this.awaitKey()) return;
      throw error;
    }
    // From here on the room has this key and no other, whatever becomes of the copies.
    await store({ E2EKey: copy, e2eKeyId: key.id }).catch(logError);
    await this.shareFirst(key);
    this.key = key;
  }

  /** Answers whether it came. */
  private async awaitKey() {
    for (let waited = 0; !this.key && waited < LONGEST_WAIT; waited += LOOK_EVERY) {
      await new Promise((resolve) => setTimeout(resolve, LOOK_EVERY));
      await this.handshake();
    }
    return this.isReady;
  }

  /** From then on the key is to be had from the server. */
  private shareFirst = (key: RoomKey) =>
    this.share(key)
      .then(() => this.options.draft.write(null))
      .catch(logError);

  /** Hands the key to every member who lacks it. */
  private async share(key: RoomKey) {
    const { context, rid } = this.options;
    const { users } = await context.client.e2eGetUsersOfRoomWithoutKey(rid);
    const handOver = async ({ _id, e2e }: UserWithoutKey) => {
      if (!e2e?.public_key) return;
      await context.client.e2eUpdateGroupKey(_id, rid, await wrapKey(key, JSON.parse(e2e.public_key)));
    };
    // One who can't be given it must not keep it from the others. Who lacks it will ask.
    const results = await Promise.allSettled(users.map(handOver));
    for (const result of results) if (result.status === 'rejected') logError(result.reason);
  }

  /** Answers a member who asks for the key. */
  async provideKeyToUser(keyId: string): Promise<void> {
    // Who doesn't hold it either need not ask in turn.
    if (!this.key && !(await this.options.findStored()).E2EKey) return;
    await this.handshake();
    if (this.key?.id === keyId) await this.share(this.key);
  }

  /** Fails where the key is not at hand. The first message of a room makes one. */
  async encrypt<M extends { _id?: string; msg: string }>(
    message: M,
  ): Promise<M & { t: string; e2e: string }> {
    await this.handshake();
    if (!this.key) {
      this.creation ??= this.createKey().finally(() => (this.creation = undefined));
      await this.creation;
    }
    const { id, aes } = this.key!;
    const { _id, msg } = message;
    const payload = stringify({ _id, text: msg, userId: this.options.own.userId, ts: new Date() });
    return {
      ...message,
      t: E2E_MESSAGE_TYPE,
      e2e: E2E_STATUS.PENDING,
      msg: id + (await encryptAES(payload, aes)),
    };
  }

  /** Answers the message as it is where it can't be read. */
  async decrypt(message: MessagePayload): Promise<MessagePayload> {
    const { key } = this;
    const { msg, tmsg } = message;
    if (!key || !msg) return message;
    try {
      return {
        ...message,
        msg: await decryptText(msg, key),
        // It may be clear already: the app itself notes the title of the thread.
        ...(typeof tmsg === 'string' && { tmsg: await decryptText(tmsg, key).catch(() => tmsg) }),
        e2e: E2E_STATUS.DONE,
      };
    } catch {
      return message;
    }
  }
}
