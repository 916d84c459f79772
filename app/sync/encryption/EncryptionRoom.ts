import { parse, stringify } from '@/client/ejson';
import type { UserWithoutKey } from '@/client/operations/encryptionKeys';
import { debounce } from '@/lib/debounce';
import { E2E_MESSAGE_TYPE, E2E_STATUS } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { pause } from '@/lib/pause';
import { Failure } from '@/platform/failure';
import { refusalStatus } from '@/platform/refusal';

import type { ServerContext } from '../context';
import type { MessagePayload } from '../messages/types';
import { decryptAES, encryptAES } from './cipher';
import { ID_LENGTH, makeRoomKey, type RoomKey, unwrapKey, wrapKey } from './roomKey';

/** The user's own keys, as far as a room needs them. */
export type OwnKeys = { userId: string; privateKey: CryptoKey; publicKey: JsonWebKey };

/**
 * What the server says of a room's key: the copy for this user, and whether there is one at all. Null where it has no copy,
 * nothing where it doesn't tell.
 */
export type StoredKey = {
  E2EKey?: string | null;
  e2eKeyId?: string | null;
  /** The last copy that the user's keys opened, where the server may have one by now that they don't. */
  formerE2EKey?: string | null;
};

type Options = {
  context: ServerContext;
  rid: string;
  own: OwnKeys;
  findStored(): Promise<StoredKey>;
  store(key: StoredKey): Promise<void>;
  /** This user's copy of a key that was made here, kept until the server has one. */
  draft: { read(): Promise<string | null>; write(E2EKey: string | null): Promise<void> };
};

const REQUEST_SPACING = 5000;
const LOOK_EVERY = 500;
const LONGEST_WAIT = 10_000;
/** Whoever holds the room's key hands it over in far less. */
const CLAIM_AFTER = 5000;
const HAND_OVER_AGAIN_AFTER = 5000;
/** Whoever leaves has less time. */
const LAST_TRIES = 5;
const LAST_TRY_SPACING = 500;

/** The server has said no, as against one that could not be heard. */
export const isRefusal = (error: unknown) => (refusalStatus(error) ?? 500) < 500;

async function decryptText(text: string, { aes }: RoomKey): Promise<string> {
  const payload = parse(await decryptAES(text.slice(ID_LENGTH), aes)) as { text?: unknown };
  if (typeof payload.text !== 'string') throw new Error('An encrypted message holds no text');
  return payload.text;
}

/** One encrypted room: its key, and what is written and read with it. */
export class EncryptionRoom {
  private key?: RoomKey;
  /** The server has a copy of the key for this user. Until then nobody else may have it. */
  private isKept = false;
  /** All who lacked the key were given it. */
  private isHandedOver = false;
  private attempt?: Promise<void>;
  private creation?: Promise<void>;
  private claim?: Promise<void>;
  private handOver?: Promise<void>;
  private nextTry?: ReturnType<typeof setTimeout>;
  /** The room has a key, which nobody has handed over yet. */
  isWaiting = false;
  private isAsking = false;
  private isLeft = false;
  /** However many messages wait for the key, the others are asked once. */
  private readonly requestKey = debounce((keyId: string) => this.askFor(keyId), REQUEST_SPACING, true);

  constructor(private readonly options: Options) {}

  private askFor(keyId: string) {
    // Without a connection a request is held back until there is one, and no other may follow on its heels.
    if (this.isAsking) return;
    this.isAsking = true;
    const { context, rid } = this.options;
    const end = () => void (this.isAsking = false);
    context.client.e2eRequestRoomKey(rid, keyId).then(() => setTimeout(end, REQUEST_SPACING), end);
  }

  /** Asks the others once more for a key that is still missing, also where messages keep coming. */
  async askAgain(): Promise<void> {
    await this.handshake();
    const { e2eKeyId } = await this.options.findStored();
    if (this.isWaiting && e2eKeyId) this.askFor(e2eKeyId);
  }

  get isReady() {
    return this.key !== undefined;
  }

  /** Another takes its place, or the user is gone. */
  leave() {
    this.isLeft = true;
    clearTimeout(this.nextTry);
  }

  /** Fetches the key if it is to be had, else asks the other members for it. Whoever comes meanwhile waits for the same. */
  async handshake(): Promise<void> {
    if (this.isKept) return;
    this.attempt ??= this.findKey()
      .catch(logError)
      .finally(() => (this.attempt = undefined));
    await this.attempt;
  }

  /** A copy that was made for keys which the user has replaced since is as good as none. */
  private open = async (copy: string | null | undefined) =>
    copy ? ((await unwrapKey(copy, this.options.own.privateKey).catch(logError)) ?? undefined) : undefined;

  /** For when the server's copy opens nothing. The room may have another key by now: then this one is of no use. */
  private async openFormer({ e2eKeyId, formerE2EKey }: StoredKey) {
    const key = await this.open(formerE2EKey);
    return !e2eKeyId || key?.id === e2eKeyId ? key : undefined;
  }

  private async findKey() {
    const { findStored, draft } = this.options;
    const stored = await findStored();
    const { E2EKey, e2eKeyId } = stored;
    const drafted = await draft.read();
    const found = await this.open(E2EKey);
    const former = found ? undefined : await this.openFormer(stored);
    if (found) {
      this.key = found;
      this.isKept = E2EKey !== drafted;
      if (this.isKept && drafted) await draft.write(null);
    } else if (former) {
      this.key ??= former;
      // The copy is handed back with those of all rooms, unless the server has never had one.
      this.isKept = !!E2EKey || !drafted;
    }
    this.isWaiting = !this.key && !!e2eKeyId;
    if (this.isWaiting) this.requestKey(e2eKeyId!);
    if (this.isWaiting && drafted) void this.claimDraft(drafted).catch(logError);
    if (this.key && !this.isKept) void this.share();
  }

  private async createKey() {
    const { context, rid, own, findStored, draft } = this.options;
    const { E2EKey, e2eKeyId } = await findStored();
    const former = await draft.read();
    // A second key would shut out everybody who holds the first.
    if (E2EKey || e2eKeyId) return former ? this.claimDraft(former) : undefined;
    const key = former ? await unwrapKey(former, own.privateKey) : await makeRoomKey();
    const copy = former ?? (await wrapKey(key, own.publicKey));
    if (!former) await draft.write(copy);
    try {
      await context.client.e2eSetRoomKeyID(rid, key.id);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      if (former) return this.claimDraft(former);
      // Someone else's key is the room's, and on its way to all members.
      await draft.write(null);
      if (await this.awaitKey(LONGEST_WAIT)) return;
      throw error;
    }
    await this.take(key, copy);
  }

  /** From here on the room has this key and no other, whatever becomes of the copies. */
  private async take(key: RoomKey, copy: string) {
    await this.options.store({ E2EKey: copy, e2eKeyId: key.id }).catch(logError);
    this.key ??= key;
    this.isWaiting = false;
    await this.share();
  }

  /**
   * The room has a key, and it isn't known whose: the server may have taken the draft, and its answer was lost. If another's
   * doesn't come and the server has no copy of it either, it is the draft.
   */
  private claimDraft(drafted: string): Promise<void> {
    const { context, rid, own } = this.options;
    const claim = async () => {
      if (await this.awaitKey(CLAIM_AFTER)) return;
      const { users } = await context.client.e2eGetUsersOfRoomWithoutKey(rid);
      if (this.key || !users.some(({ _id }) => _id === own.userId)) return;
      await this.take(await unwrapKey(drafted, own.privateKey), drafted);
    };
    return (this.claim ??= claim().finally(() => (this.claim = undefined)));
  }

  /** Answers whether it came. */
  private async awaitKey(limit: number) {
    for (let waited = 0; !this.key && waited < limit; waited += LOOK_EVERY) {
      await pause(LOOK_EVERY);
      await this.handshake();
    }
    return this.isReady;
  }

  /** Hands the key to all who lack it, and goes on until the server has this user's copy. Never fails. */
  private share(): Promise<void> {
    this.handOver ??= this.handToAll(this.key!)
      .catch(logError)
      .finally(() => {
        this.handOver = undefined;
        clearTimeout(this.nextTry);
        if (!this.isKept && !this.isLeft)
          this.nextTry = setTimeout(() => this.handshake(), HAND_OVER_AGAIN_AFTER);
      });
    return this.handOver;
  }

  /** Hands the key to every member who lacks it. */
  private async handToAll(key: RoomKey) {
    const { context, rid } = this.options;
    const { users } = await context.client.e2eGetUsersOfRoomWithoutKey(rid);
    const handOver = async ({ _id, e2e }: UserWithoutKey) => {
      if (!e2e?.public_key) return;
      await context.client.e2eUpdateGroupKey(_id, rid, await wrapKey(key, JSON.parse(e2e.public_key)));
    };
    // One who can't be given it must not keep it from the others. Whoever lacks it will ask.
    const results = await Promise.allSettled(users.map(handOver));
    for (const result of results) if (result.status === 'rejected') logError(result.reason);
    this.isHandedOver = results.every(({ status }) => status === 'fulfilled');
  }

  /**
   * Gives the server a copy again that opens, where it has come to hold another or none. The user may have other keys by now,
   * made on another device, for which this one can't tell whether a copy opens.
   */
  async restoreCopy(published: JsonWebKey): Promise<void> {
    const { context, rid, own, findStored, draft } = this.options;
    const stored = await findStored();
    // One that the server has never had is on its way there anyway.
    if (!stored.E2EKey && (await draft.read())) return;
    const isReplaced = published.n !== own.publicKey.n;
    if (stored.E2EKey && (isReplaced || (await this.open(stored.E2EKey)))) return;
    const key = await this.openFormer(stored);
    if (key) await context.client.e2eUpdateGroupKey(own.userId, rid, await wrapKey(key, published));
  }

  /** Waits until a key that is being made here is in other hands too, or that has failed. */
  async settle() {
    await this.creation?.catch(() => {});
    await this.handOver;
    for (let tries = 0; tries < LAST_TRIES && this.key && !this.isKept && !this.isHandedOver; tries++) {
      await pause(LAST_TRY_SPACING);
      await this.share();
    }
  }

  /** Answers a member who asks for the key. */
  async provideKeyToUser(keyId: string): Promise<void> {
    // Whoever doesn't hold it either need not ask in turn.
    const { findStored, draft } = this.options;
    const { E2EKey, formerE2EKey } = await findStored();
    if (!this.key && !E2EKey && !formerE2EKey && !(await draft.read())) return;
    await this.handshake();
    if (this.key?.id === keyId) await this.handToAll(this.key);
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
    if (!this.key) throw new Failure('Encryption_awaits_key');
    const { id, aes } = this.key;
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
