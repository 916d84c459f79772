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

/** What the present connection has told of the rooms. Once the whole list has come, each change of it is told too. */
class HeardNow {
  hasAll = false;
  /** Whether rooms that were asked for one by one are encrypted. */
  encrypted = new Map<string, boolean>();
  private waiting: { tell: () => void; callOff: () => void }[] = [];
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
    return () => {
      if (encrypted !== this.encrypted) return false;
      this.hasAll = true;
      for (const { tell } of this.waiting.splice(0)) tell();
      return true;
    };
  }

  awaitList = () =>
    new Promise<undefined>((resolve, reject) =>
      this.waiting.push({ tell: () => resolve(undefined), callOff: () => reject(new Cancelled()) }),
    );

  /**
   * The user's copies of the rooms' keys come with the list. Where that fails to come, one text has waited for all. The share
   * window never asks for it.
   */
  async awaitKeys() {
    if (this.hasAll || !isOnline(store.getState())) return;
    await (this.keys ??= Promise.race([this.awaitList(), pause(LIST_WITHIN)]));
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
  if (heard.hasAll) {
    if (await encryption.isEncrypted(rid)) return true;
    // What was told a moment ago may still have to be stored.
    return Boolean(getHeardRooms(context).sinceLoad.rooms.get(rid)?.encrypted);
  }
  if ((await getSubscriptionByRoomId(context, rid))?.encrypted) return true;
  const { encrypted } = heard;
  const answer = async (isEncrypted: boolean) => {
    if (isEncrypted && needsKey) await heard.awaitKeys();
    return isEncrypted;
  };
  const known = encrypted.get(rid);
  if (known !== undefined) return answer(known);

  const list = heard.awaitList();
  const ask = async () => {
    const { room } = await askRoom(context, rid);
    encryption.noteRoomKey(rid, room);
    encrypted.set(rid, !!room.encrypted);
    return !!room.encrypted;
  };
  const told = await Promise.race([ask(), list]).catch((error) => {
    // The list may tell all the same, as where the server is asked too often.
    if (!(error instanceof Refusal)) throw error;
  });
  if (told !== undefined) return answer(told);
  await Promise.race([list, pause(LIST_WITHIN)]);
  if (heard.hasAll) return encryption.isEncrypted(rid);
  // The list may have failed too, and whoever was asked too often answers again by now.
  return ask().catch((error) => {
    throw error instanceof Refusal ? new Failure('Encryption_unknown', String(error)) : error;
  });
}
