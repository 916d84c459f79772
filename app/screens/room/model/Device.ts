/*
 * Runs the hooks of a room's screen in a bare component and watches the list they give, for use in
 * a simulated run. Each render passes its history and list on to the device, which compares the
 * rows with those of earlier renders and keeps the first oddity it meets. Sending, loading and
 * jumping go through the app's own functions against the simulated server. What was seen is
 * forgotten on leaving, but the oddity stays.
 */
import { Q } from '@nozbe/watermelondb';
import { createElement } from 'react';
import { Provider } from 'react-redux';
import { create } from 'react-test-renderer';

import type { MessageRecord } from '@/database';
import { type Messages, useMessages } from '@/screens/room/list/useMessages';
import { useRoom } from '@/screens/room/useRoom';
import { useRoomHistory } from '@/screens/room/useRoomHistory';
import { store } from '@/store';
import {
  findInPlace,
  loadMessagesForRoom,
  loadNextMessages,
  MESSAGE_TYPE_ANY_LOAD,
  MESSAGE_TYPE_LOAD_NEXT_CHUNK,
  sendMessage,
} from '@/sync/messages';
import type { Failure } from '@/sync/models/chance';
import { BaseDevice } from '@/sync/models/oneDevice/BaseDevice';

import { RID, type Server } from './Server';

type Shown = ReturnType<typeof useRoomHistory>;

export const isMarker = ({ t }: Pick<MessageRecord, 't'>) => MESSAGE_TYPE_ANY_LOAD.includes(t ?? '');

/** A device on which one room is looked at. */
export class Device extends BaseDevice<Server> {
  private screen?: { unmount(): void };
  shown?: Shown;
  private list?: Messages;
  /** What the list has shown since it was opened, and what has gone from it. */
  private seen = new Set<string>();
  private left = new Set<string>();
  /** What no reader should have seen. */
  odd?: Failure;

  get isOpen() {
    return !!this.screen;
  }

  open() {
    if (this.screen) return;
    const { context } = this;
    // Called while rendering, so that a list shown for a single render is looked at as well.
    const note = (shown: Shown, list: Messages) => {
      this.shown = shown;
      this.look(list);
    };
    const Room = () => {
      const { stored, type } = useRoom(context, { rid: RID, t: 'c' } as never, () => {});
      const list = useMessages(context, { rid: RID, hiddenTypes: [], withReplies: false });
      note(useRoomHistory(context, { rid: RID, t: type }, stored), list);
      return null;
    };
    this.screen = create(createElement(Provider, { store } as never, createElement(Room)));
  }

  private look(list: Messages) {
    this.list = list;
    // Whoever has left the room loads all anew.
    if (!list.rows || this.server.sub.number) return;
    const ids = list.rows.filter((row) => !isMarker(row)).map(({ id }) => id);
    // indexOf gives the first place of an id: in m1 m2 m1 the last has index 2 but first place 0,
    // so m1 is there twice.
    const twice = ids.find((id, index) => ids.indexOf(id) !== index);
    // The first oddity is kept, since later ones may only follow from it.
    if (twice) this.odd ??= { kind: 'shown twice', detail: `${twice} in ${ids.join(' ')}` };
    const back = ids.find((id) => this.left.has(id));
    if (back) this.odd ??= { kind: 'gone for a moment', detail: `${back} in ${ids.join(' ')}` };
    // With m1 and m2 seen and only m2 in the list, m1 goes to left. If it turns up again before
    // the room is left, it was gone for a moment.
    for (const id of this.seen) if (!ids.includes(id)) this.left.add(id);
    this.seen = new Set(ids);
  }

  leave() {
    this.screen?.unmount();
    this.screen = undefined;
    this.shown = undefined;
    this.list = undefined;
    this.seen.clear();
    this.left.clear();
  }

  /** As `screens/room/OpenRoom.tsx`. */
  async send(answer: { tmid?: string } = {}) {
    let withdraw: (() => void) | undefined;
    try {
      // The rows are shown before sending is done. They are withdrawn in the end even if it fails,
      // or they would stay beside what was stored.
      await sendMessage(this.context, { rid: RID, msg: 'mine', endsDraft: true, ...answer }, (rows) => {
        withdraw = this.list?.showNow(rows);
      });
    } finally {
      withdraw?.();
    }
  }

  protected close() {
    this.leave();
  }

  rows = (): Promise<MessageRecord[]> =>
    this.context.database.get('messages').query(Q.where('rid', RID), Q.sortBy('ts', Q.asc)).fetch();

  /**
   * Newest first, the other way round than rows.
   */
  async markers() {
    return (await this.rows()).filter(isMarker).reverse();
  }

  /** As `screens/room/OpenRoom.tsx`. */
  loadMore = (marker: MessageRecord) =>
    marker.t === MESSAGE_TYPE_LOAD_NEXT_CHUNK
      ? loadNextMessages(this.context, { rid: RID, loaderItem: marker })
      : loadMessagesForRoom(this.context, { rid: RID, t: 'c', loaderItem: marker });

  /** As `screens/room/useJump.ts`. */
  jump = (id: string) => findInPlace(this.context, id, { rid: RID, tmid: this.server.find(id)?.tmid });
}
