import { logError } from '@/lib/log';
import { oneFor } from '@/lib/oneFor';
import { store } from '@/store';
import { roomsRequest } from '@/store/actions/rooms';

import { isCurrent, type ServerContext } from '../context';
import { completeRooms } from './completeRooms';
import { RoomNews } from './RoomNews';
import { removeRoom, storeRooms, watchNews } from './storeRooms';
import type { RoomPayload } from './types';

/** One message changes a room several times over; the screens hear of it once. */
const FLUSH_AFTER = 500;

/** What the server tells of rooms one by one, stored soon after. */
class HeardRooms {
  /** Since the last load of the rooms began, whose answer may be older. */
  sinceLoad = new RoomNews();
  /** Rooms told as encrypted, which may still have to be stored: until told otherwise, or until a later list is. */
  readonly encrypted = new Set<string>();
  private unsaved?: RoomNews;
  private timer?: ReturnType<typeof setTimeout>;
  private isStoring = false;
  private isDue = false;

  constructor(private readonly context: ServerContext) {}

  note(add: (news: RoomNews) => void) {
    add(this.sinceLoad);
    add((this.unsaved ??= new RoomNews()));
    if (store.getState().app.foreground) this.timer ??= setTimeout(this.flush, FLUSH_AFTER);
    // A browser has the timers of a hidden page wait for a minute. By then another page may have stored what is newer.
    else if (!this.isStoring) this.store();
  }

  noteRoom(room: RoomPayload) {
    if (room.encrypted) this.encrypted.add(room._id);
    else this.encrypted.delete(room._id);
    this.note((news) => news.addRoom(room));
  }

  /** To be called once a list is stored. */
  noteList() {
    for (const rid of this.encrypted) if (!this.sinceLoad.rooms.has(rid)) this.encrypted.delete(rid);
  }

  async remove(rid: string) {
    this.note((news) => news.remove(rid));
    await removeRoom(this.context, rid).catch(this.loadAnew);
  }

  /** A device that can't keep up stores more at once, in place of one small piece after another. */
  private flush = () => {
    if (this.isStoring) this.isDue = true;
    else this.store();
  };

  /** Stores it now, before whatever is written from here on. */
  store = () => {
    const { context, unsaved } = this;
    if (!unsaved) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.isDue = false;
    this.unsaved = undefined;
    if (!isCurrent(context)) return;
    const { server, room } = store.getState();
    this.isStoring = true;
    storeRooms(
      context,
      { subscriptions: [...unsaved.subscriptions.values()], rooms: [...unsaved.rooms.values()] },
      { version: server.version, openRooms: room.rooms, isLive: true },
    )
      .finally(this.goOn)
      .then((incomplete) => completeRooms(context, incomplete))
      .catch(this.loadAnew);
  };

  /** What has come meanwhile is stored together; in sight only once it is due. */
  private goOn = () => {
    this.isStoring = false;
    if (!this.timer || this.isDue) this.store();
  };

  /** What could not be stored comes with the whole list, which tells why that fails, and goes on trying. */
  private loadAnew = (error: unknown) => {
    logError(error);
    if (isCurrent(this.context) && !store.getState().rooms.failure) store.dispatch(roomsRequest());
  };
}

export const getHeardRooms = oneFor((context: ServerContext) => new HeardRooms(context));

/**
 * Has the server change some of the user's rooms. Answers what tells of each whether the same is to be written here: what
 * the server has told of it meanwhile is newer than its answer.
 */
export async function askForChange(context: ServerContext, ask: () => Promise<unknown>) {
  const isLatest = watchNews(context);
  await ask();
  getHeardRooms(context).store();
  return isLatest;
}
