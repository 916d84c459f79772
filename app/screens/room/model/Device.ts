import { Q } from '@nozbe/watermelondb';
import { createElement } from 'react';
import { Provider } from 'react-redux';
import { create } from 'react-test-renderer';

import type { MessageRecord } from '@/database';
import { useRoom } from '@/screens/room/useRoom';
import { useRoomHistory } from '@/screens/room/useRoomHistory';
import { store } from '@/store';
import {
  findInPlace,
  loadMessagesForRoom,
  loadNextMessages,
  MESSAGE_TYPE_ANY_LOAD,
  MESSAGE_TYPE_LOAD_NEXT_CHUNK,
} from '@/sync/messages';
import { BaseDevice } from '@/sync/models/oneDevice/BaseDevice';

import { RID, type Server } from './Server';

type Shown = ReturnType<typeof useRoomHistory>;

export const isMarker = ({ t }: MessageRecord) => MESSAGE_TYPE_ANY_LOAD.includes(t ?? '');

/** A device on which one room is looked at. */
export class Device extends BaseDevice<Server> {
  private screen?: { unmount(): void };
  shown?: Shown;

  get isOpen() {
    return !!this.screen;
  }

  open() {
    if (this.screen) return;
    const { context } = this;
    const note = (shown: Shown) => (this.shown = shown);
    const Room = () => {
      const { stored, type } = useRoom(context, { rid: RID, t: 'c' } as never, () => {});
      note(useRoomHistory(context, { rid: RID, t: type }, stored));
      return null;
    };
    this.screen = create(createElement(Provider, { store } as never, createElement(Room)));
  }

  leave() {
    this.screen?.unmount();
    this.screen = undefined;
    this.shown = undefined;
  }

  protected close() {
    this.leave();
  }

  rows = (): Promise<MessageRecord[]> =>
    this.context.database.get('messages').query(Q.where('rid', RID), Q.sortBy('ts', Q.asc)).fetch();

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
