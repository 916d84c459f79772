import { Cancelled } from '@/lib/cancelled';
import { oneFor } from '@/lib/oneFor';
import { pause } from '@/lib/pause';
import { Failure } from '@/platform/failure';
import { Refusal } from '@/platform/refusal';
import { store } from '@/store';
import { isOnline } from '@/store/selectors';

import type { ServerContext } from '../context';
import { getEncryption } from '../encryption/Encryption';
import { getHeardRooms } from './heardRooms';
import { askRoom, getSubscriptionByRoomId } from './lookups';

/** For the list of rooms to come. Whoever has written something waits for it. */
const LIST_WITHIN = 10_000;

/** What the present connection has told of the rooms. */
class HeardNow {
  /** The whole list has come, and each change of it since is told too. */
  hasAll = false;
  /** Whether the server tells of changes by now. */
  isTold = () => false;
  /** Whether rooms that were asked for one by one are encrypted, where each change since is told. */
  encrypted = new Map<string, boolean>();
  private waiting: { needsAll: boolean; tell: () => void; callOff: () => void }[] = [];
  private keys?: Promise<unknown>;

  constructor({ client }: ServerContext) {
    // What changes from then on until the next list is told by nobody.
    for (const event of ['close', 'back']) client.onStreamData(event, this.forget);
  }

  private forget = () => {
    this.hasAll = false;
    this.encrypted = new Map();
    this.keys = undefined;
  };

  /** To be called before the list is asked for. Answers what to call once it is stored, and what tells whether it still holds. */
  expectList() {
    const { encrypted } = this;
    const isTold = this.isTold();
    return () => {
      if (encrypted !== this.encrypted) return false;
      this.hasAll ||= isTold;
      this.keys = undefined;
      const waiting = this.waiting.splice(0);
      for (const each of waiting) {
        if (this.hasAll || !each.needsAll) each.tell();
        else this.waiting.push(each);
      }
      return true;
    };
  }

  /** For the next list, or the first after which each change is told too. */
  awaitList = (needsAll: boolean) =>
    new Promise<undefined>((resolve, reject) =>
      this.waiting.push({
        needsAll,
        tell: () => resolve(undefined),
        callOff: () => reject(new Cancelled()),
      }),
    );

  /**
   * The user's copies of the rooms' keys come with the list. Where that fails to come, one text has waited for all. The share
   * window never asks for it.
   */
  async awaitKeys() {
    if (this.hasAll || !isOnline(store.getState())) return;
    await (this.keys ??= Promise.race([this.awaitList(false), pause(LIST_WITHIN)]));
  }

  /** For the end of the session: whoever waits would ask the server in the name of one who has gone. */
  end() {
    for (const { callOff } of this.waiting.splice(0)) callOff();
  }
}

export const getHeardNow = oneFor((context: ServerContext) => new HeardNow(context));

/**
 * Whether what is written in a room has to be encrypted as of now. Until the rooms of this connection have come, the device may
 * still take one for clear that was encrypted meanwhile: then the server is asked about it. Fails where that can't be found out.
 * Whoever is about to encrypt `needsKey`, and waits for that too.
 */
export async function isEncryptedNow(
  context: ServerContext,
  rid: string,
  needsKey = false,
): Promise<boolean> {
  const encryption = getEncryption(context);
  const heard = getHeardNow(context);
  // What was told a moment ago may still have to be stored.
  const isToldSecret = () => getHeardRooms(context).encrypted.has(rid);
  if (heard.hasAll) return (await encryption.isEncrypted(rid)) || isToldSecret();
  const answer = async (isEncrypted: boolean) => {
    if (isEncrypted && needsKey) await heard.awaitKeys();
    return isEncrypted;
  };
  if (isToldSecret()) return answer(true);
  if ((await getSubscriptionByRoomId(context, rid))?.encrypted) return true;
  const { encrypted } = heard;
  const known = encrypted.get(rid);
  if (known !== undefined) return answer(known);

  const list = heard.awaitList(true);
  const ask = async () => {
    const isKept = heard.isTold();
    const { room } = await askRoom(context, rid);
    encryption.noteRoomKey(rid, room);
    if (isKept) encrypted.set(rid, !!room.encrypted);
    return !!room.encrypted || isToldSecret();
  };
  const told = await Promise.race([ask(), list]).catch((error) => {
    // The list may tell all the same, as where the server is asked too often.
    if (!(error instanceof Refusal)) throw error;
  });
  if (told !== undefined) return answer(told);
  await Promise.race([list, pause(LIST_WITHIN)]);
  if (heard.hasAll) return (await encryption.isEncrypted(rid)) || isToldSecret();
  // The list may have failed too, and whoever was asked too often answers again by now.
  return ask().catch((error) => {
    throw error instanceof Refusal ? new Failure('Encryption_unknown', String(error)) : error;
  });
}
