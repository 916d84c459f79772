import type { RoomPayload, SubscriptionPayload } from './types';

/** What the server has told of rooms one by one: of each only the latest. */
export class RoomNews {
  readonly subscriptions = new Map<string, SubscriptionPayload>();
  readonly rooms = new Map<string, RoomPayload>();
  /** Rooms that the user no longer belongs to. */
  readonly removed = new Set<string>();

  addSubscription(subscription: SubscriptionPayload) {
    this.removed.delete(subscription.rid);
    this.subscriptions.set(subscription.rid, subscription);
  }

  addRoom(room: RoomPayload) {
    this.rooms.set(room._id, room);
  }

  remove(rid: string) {
    this.subscriptions.delete(rid);
    this.rooms.delete(rid);
    this.removed.add(rid);
  }
}
