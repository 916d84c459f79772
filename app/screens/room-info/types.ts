import type { ServerUser } from '@/client/operations/types';
import type { SubscriptionRecord } from '@/database';
import type { TextKey } from '@/i18n';

/** A room as whoever opens a screen knows it: stored, or as the server described it. */
export type KnownRoom = Partial<SubscriptionRecord>;

/** What the screens about one room are opened with. */
export type RoomInfoParams = {
  rid: string;
  t?: string;
  room?: KnownRoom;
  /** The other one of a conversation of two. */
  member?: Partial<ServerUser>;
};

/** A room to choose. */
export type SelectListItem = {
  rid: string;
  name?: string;
  fname?: string;
  t?: string;
  teamMain?: boolean;
  /** It can't be chosen. */
  alert?: boolean;
};

export type SelectListParams = {
  /** The team that is given up with what is chosen. */
  rid?: string;
  title: TextKey;
  /** Whom it is about, named in place of the title. */
  name?: string;
  infoText?: TextKey;
  data?: SelectListItem[];
  /** Is given the ids of the chosen rooms, and leads on. As long as it takes, it is not called again. */
  nextAction(rids: string[]): unknown;
  /** Tells why an item can't be chosen. */
  showAlert?(): void;
  /** Exactly one can be chosen. */
  isRadio?: boolean;
  /** Finds items for a text; its presence puts a search box above the list. */
  onSearch?(text: string): Promise<SelectListItem[]>;
};

export type SelectedUsersParams = {
  /** The choice stands in the store, as `selectedUsers`. */
  nextAction(): void;
  buttonText?: string;
  /** Above 2 as many can be chosen, the user included. */
  maxUsers?: number;
  showButton?: boolean;
};
