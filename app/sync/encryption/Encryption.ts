import { Q } from '@nozbe/watermelondb';

import { assignFields, findRecord, saveBatch } from '@/database';
import type { TextKey } from '@/i18n';
import { askAgain } from '@/lib/askAgain';
import { E2E_MESSAGE_TYPE, E2E_STATUS, isUnreadable, tellsEncryption } from '@/lib/e2e';
import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { Failure, networkFailure } from '@/platform/failure';
import { Refusal, refusalStatus } from '@/platform/refusal';

import type { ServerContext } from '../context';
import type { MessagePayload } from '../messages/types';
import { askRoom } from '../rooms/lookups';
import { draftKey, findDrafts } from './draftKeys';
import { EncryptionRoom, isRefusal, type OwnKeys, type StoredKey } from './EncryptionRoom';
import { addQuotes, fetchQuotes } from './quotes';
import { requestRegularly } from './requestMissing';
import { unwrapKey } from './roomKey';
import { decryptStoredMessages, decryptStoredRooms } from './storedMessages';

/** Others wait for a message that is being encrypted, and the user to hear how it went. */
const LIMIT = 20_000;

const HAND_BACK_SPACING = 60_000;

/** Whoever leaves has little time. */
const LAST_TRIES = 3;

/** How the server answers where a message is deleted, or in a room that is closed to the user. */
const NOT_SHOWN = [400, 403, 404];

const within = <T>(limit: number, job: Promise<T>): Promise<T> => {
  let timer: ReturnType<typeof setTimeout>;
  const isLate = new Promise<never>((_resolve, reject) => {
    timer = setTimeout(() => reject(networkFailure(`Not encrypted within ${limit} ms`)), limit);
  });
  return Promise.race([job, isLate]).finally(() => clearTimeout(timer));
};

/** End-to-end encryption on one server: every message that leaves or enters the app passes through here. */
class Encryption {
  private own?: OwnKeys;
  /** Those that other ones have replaced, while these wait for their password. What they open is still handed back. */
  private replaced?: OwnKeys;
  private readonly rooms = new Map<string, EncryptionRoom>();
  /** What the server has told of rooms' keys since the start. */
  private readonly told = new Map<string, StoredKey>();
  /** Quoted messages that the server doesn't show to this user. */
  private readonly refused = new Set<string>();
  private nextHandBack?: ReturnType<typeof setTimeout>;
  private handedBackAt = 0;
  private stopRequests?: () => void;
  /** While the user's keys are made or fetched. Fails with the set-up. */
  settingUp?: Promise<void>;
  /** The user's keys are in place, or the user knows what is missing. */
  isSettled = false;

  /**
   * The rooms that were left have no key any more that is only here. Gone with this device, it would be lost to them for good.
   */
  handedOver: Promise<unknown> = Promise.resolve();

  constructor(private readonly context: ServerContext) {}

  private get opener() {
    return this.own ?? this.replaced;
  }

  get hasKeys() {
    return this.own !== undefined;
  }

  /** From now on the user's keys are at hand. What could not be read before is read now. */
  initialize(own: OwnKeys) {
    // A room may be making its key with them.
    if (this.own?.publicKey.n === own.publicKey.n) return;
    this.own = own;
    this.replaced = undefined;
    this.leaveRooms();
    void this.decryptPending();
    void this.handOverDrafts(own).catch(logError);
    this.handBackKeys();
    this.stopRequests?.();
    this.stopRequests = requestRegularly(this.context);
  }

  private leaveRooms() {
    const rooms = [...this.rooms.values()];
    for (const room of rooms) room.leave();
    this.rooms.clear();
    this.handedOver = Promise.all([this.handedOver, ...rooms.map((room) => room.settle())]);
  }

  /** Nobody else has the keys of these rooms, so that they don't wait for the user to come by. */
  private async handOverDrafts(own: OwnKeys) {
    const rids = await findDrafts(this.context.server);
    if (this.own === own) await Promise.all(rids.map((rid) => this.room(rid, own).handshake()));
  }

  /** The server's keys are closed to this device, and its own count no more. */
  awaitPassword() {
    const { opener } = this;
    this.stop();
    this.replaced = opener;
    this.isSettled = true;
  }

  stop() {
    clearTimeout(this.nextHandBack);
    this.stopRequests?.();
    const { opener } = this;
    this.own = undefined;
    this.replaced = undefined;
    this.isSettled = false;
    this.leaveRooms();
    if (!opener) return;
    const isLacking = Q.where('e2e_key', null);
    let tries = 0;
    const restored = askAgain(
      () => this.restoreCopies(opener, isLacking),
      () => ++tries < LAST_TRIES,
    );
    this.handedOver = Promise.all([this.handedOver, restored.catch(logError)]);
  }

  private room(rid: string, own: OwnKeys): EncryptionRoom {
    const room = this.rooms.get(rid) ?? this.openRoom(rid, own);
    this.rooms.set(rid, room);
    return room;
  }

  private openRoom(rid: string, own: OwnKeys) {
    const { context, told } = this;
    const draft = draftKey(context.server, rid);
    let row: ReturnType<typeof this.findRow> | undefined;
    return new EncryptionRoom({
      context,
      rid,
      own,
      draft,
      findStored: async () => {
        // Looked up once, however many messages wait for the key: whatever changes later is told.
        const stored = await (row ??= this.findRow(rid));
        const {
          E2EKey = stored?.E2EKey,
          e2eKeyId = stored?.e2eKeyId,
          formerE2EKey = stored?.formerE2EKey,
        } = told.get(rid) ?? {};
        return { E2EKey, e2eKeyId, formerE2EKey };
      },
      store: async (key) => {
        this.noteRoomKey(rid, key);
        const stored = await this.findRow(rid);
        await saveBatch(context.database, () => [stored?.prepareUpdate(() => assignFields(stored, key))]);
      },
    });
  }

  private findRow = (rid: string) => this.context.database.find('subscriptions', rid);

  /** Nothing can be written to this room from here until the user has entered the encryption password. */
  needsPassword = async (rid: string): Promise<boolean> =>
    this.isSettled && !this.own && (await this.isEncrypted(rid));

  /**
   * Whether what is written in a room has to be encrypted. A device may not have heard of it: a room that was hidden comes
   * back without its own record, and one that the user left has none at all. Then the server is asked, and while it doesn't
   * answer nobody knows, so that this fails.
   */
  async isEncrypted(rid: string): Promise<boolean> {
    const row = await this.findRow(rid);
    const stored = tellsEncryption(row ?? {});
    if (stored !== undefined) return stored;
    const { room } = await askRoom(this.context, rid).catch((error) => {
      throw error instanceof Refusal ? new Failure('Encryption_unknown', String(error)) : error;
    });
    const encrypted = Boolean(room.encrypted);
    this.noteRoomKey(rid, room);
    // What was heard meanwhile is newer.
    await saveBatch(this.context.database, () => [
      row?.encrypted === null && row.prepareUpdate(() => void (row.encrypted = encrypted)),
    ]).catch(logError);
    return row?.encrypted ?? encrypted;
  }

  /**
   * Takes the key of a room that is about to be stored, since its last message is to be read before. Null stands for a copy
   * that the server doesn't have.
   */
  noteRoomKey(rid: string, { E2EKey, e2eKeyId, formerE2EKey }: StoredKey) {
    if (!E2EKey && !e2eKeyId && !formerE2EKey && !this.told.has(rid)) return;
    this.told.set(rid, {
      ...this.told.get(rid),
      ...(E2EKey !== undefined && { E2EKey }),
      ...(e2eKeyId && { e2eKeyId }),
      ...(formerE2EKey !== undefined && { formerE2EKey }),
    });
    void this.rooms.get(rid)?.handshake();
  }

  /**
   * Some servers let any member replace another's copy of a room's key, and whoever is removed and let in again has none.
   * Where the next one may open nothing, the last one that did is kept beside it.
   */
  async keepFormerKey(next: StoredKey, stored: StoredKey | undefined) {
    if (!stored?.E2EKey && !stored?.formerE2EKey) return;
    const { own } = this;
    const opens = (copy: string) =>
      own &&
      unwrapKey(copy, own.privateKey).then(
        () => true,
        () => false,
      );
    if (next.E2EKey && (await opens(next.E2EKey))) next.formerE2EKey = null;
    else if (stored.E2EKey && (!stored.formerE2EKey || (await opens(stored.E2EKey))))
      next.formerE2EKey = stored.E2EKey;
    else next.formerE2EKey = stored.formerE2EKey;
  }

  /**
   * Has the server get back what it should still have: without a copy, or with one that opens nothing, every device is shut
   * out that has no older one. Not at once where somebody replaces it again and again.
   */
  handBackKeys() {
    clearTimeout(this.nextHandBack);
    const { opener } = this;
    if (!opener) return;
    const wait = Math.max(0, this.handedBackAt + HAND_BACK_SPACING - Date.now());
    const restore = () =>
      this.restoreCopies(opener).catch((error) => {
        logError(error);
        if (this.opener === opener && !isRefusal(error)) this.handBackKeys();
      });
    this.nextHandBack = setTimeout(restore, wait);
  }

  private async restoreCopies(own: OwnKeys, ...which: Q.Clause[]) {
    const { context } = this;
    const isReplaced = Q.where('former_e2e_key', Q.notEq(null));
    const rids = await context.database
      .get('subscriptions')
      .query(isReplaced, ...which)
      .fetchIds();
    if (!rids.length) return;
    this.handedBackAt = Date.now();
    const { publicKey } = await context.client.e2eFetchMyKeys();
    if (!publicKey) return;
    const published = JSON.parse(publicKey);
    const restore = (rid: string) => (this.rooms.get(rid) ?? this.openRoom(rid, own)).restoreCopy(published);
    // One that is refused must not have the others handed over again.
    const logRefusal = (error: unknown) => {
      if (!isRefusal(error)) throw error;
      logError(error);
    };
    await Promise.all(rids.map((rid) => restore(rid).catch(logRefusal)));
  }

  /**
   * Answers the message as its room wants it sent. What was written for an encrypted room is encrypted whatever has become of
   * the room. Fails where that can't be done, with the reason: then it must not be sent.
   */
  async encryptMessage<M extends { _id?: string; rid: string; msg: string; t?: string }>(
    message: M,
  ): Promise<M & { t?: string; e2e?: string }> {
    const isWanted = message.t === E2E_MESSAGE_TYPE || (await this.isEncrypted(message.rid));
    return isWanted ? within(LIMIT, this.encrypt(message)) : message;
  }

  private async encrypt<M extends { _id?: string; rid: string; msg: string }>(message: M) {
    if (!this.own) await this.settingUp;
    if (!this.own) {
      const reason = await this.findOwnObstacle();
      throw reason ? new Failure(reason) : new Error("The user's keys are not at hand");
    }
    return this.room(message.rid, this.own).encrypt(message);
  }

  private async findOwnObstacle(): Promise<TextKey | undefined> {
    const setting = await findRecord(this.context.database.get('settings'), 'E2E_Enable');
    if (setting?.valueAsBoolean === false) return 'Encryption_off';
    return this.isSettled ? 'Encryption_needs_password' : undefined;
  }

  /** What keeps a room's texts from being encrypted here, as far as it is known. Doesn't wait for the server. */
  async findObstacle(rid: string): Promise<TextKey | undefined> {
    if (!this.own) return this.findOwnObstacle();
    const room = this.room(rid, this.own);
    await room.handshake();
    return room.isWaiting ? 'Encryption_awaits_key' : undefined;
  }

  /**
   * Answers the messages in the same order, each readable where its key is at hand. It never fails, and doesn't wait for a
   * key that is still to come: the stored message is read when it does.
   */
  decryptMessages = async (messages: MessagePayload[]): Promise<MessagePayload[]> => {
    // They come from the server, where anybody could say of clear text that it was encrypted and has been read.
    const isSealed = ({ t }: MessagePayload) => t === E2E_MESSAGE_TYPE;
    const readable = messages.some(isSealed)
      ? await Promise.all(messages.map((each) => (isSealed(each) ? this.decrypt(each) : each)))
      : messages;
    return addQuotes(this.context, readable).catch((error) => {
      logError(error);
      return readable;
    });
  };

  private async decrypt(message: MessagePayload): Promise<MessagePayload> {
    const pending = { ...message, e2e: E2E_STATUS.PENDING };
    if (!this.own) return pending;
    const room = this.room(message.rid, this.own);
    await room.handshake();
    return room.decrypt(pending);
  }

  /** Reads what is stored and could not be read when it came, in some rooms or in all. Never fails. */
  async decryptPending(rids?: string[]): Promise<void> {
    if (!this.own || rids?.length === 0) return;
    try {
      await decryptStoredRooms(this.context, this.decryptMessages, rids);
      await this.completeQuotes(await decryptStoredMessages(this.context, this.decryptMessages, rids));
    } catch (error) {
      logError(error);
    }
  }

  /** Shows what these stored messages quote, also where that isn't on this device. Never fails. */
  completeQuotes = (ids: string[]): Promise<void> =>
    fetchQuotes(this.context, ids, this.fetchQuoted).catch(logError);

  private fetchQuoted = async (id: string): Promise<MessagePayload | undefined> => {
    if (this.refused.has(id)) return undefined;
    try {
      const { message } = await this.context.client.getSingleMessage(id);
      const [readable] = await this.decryptMessages([message]);
      return readable;
    } catch (error) {
      // Whatever else went wrong may pass.
      if (NOT_SHOWN.includes(refusalStatus(error) ?? 0)) this.refused.add(id);
      return undefined;
    }
  };

  /** Whoever opens an encrypted room is to have its key before the first message. */
  private async lookForKey(rid: string) {
    const { own } = this;
    if (!own || this.rooms.has(rid)) return;
    const { encrypted, e2eKeyId } = (await this.findRow(rid)) ?? {};
    if (encrypted && e2eKeyId && this.own === own) await this.room(rid, own).handshake();
  }

  /**
   * Tries again where a room's key is still to come, in one room or in all, and so asks for it once more: whoever holds it
   * may not have been there the last time.
   */
  async retryWaiting(only?: string): Promise<void> {
    // It may have failed for want of a connection.
    if (!only) this.handBackKeys();
    else await this.lookForKey(only);
    const waiting = [...this.rooms].filter(([rid, room]) => room.isWaiting && rid === (only ?? rid));
    await Promise.all(waiting.map(([, room]) => room.askAgain()));
    await this.decryptPending(waiting.map(([rid]) => rid));
  }

  /** To be told of what was stored unread: its key may have come in that very moment. */
  async checkStored(messages: MessagePayload[]): Promise<void> {
    const rids = new Set(messages.filter(isUnreadable).map(({ rid }) => rid));
    await this.decryptPending([...rids].filter((rid) => this.rooms.get(rid)?.isReady ?? true));
  }

  /** Answers a member who asks for the key of a room. */
  async provideRoomKeyToUser(keyId: string, rid: string): Promise<void> {
    if (!this.own) await this.settingUp;
    if (this.own) await this.room(rid, this.own).provideKeyToUser(keyId);
  }
}

export const getEncryption = oneFor((context: ServerContext) => new Encryption(context));
