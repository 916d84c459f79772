import type { SubscriptionRecord } from '@/database';

/** Fills the field of a join code, which nobody can read back. */
export const KEPT_CODE = '••••••••';

/** The room as its form shows it. */
export type RoomForm = {
  name: string;
  description: string;
  topic: string;
  announcement: string;
  joinCode: string;
  isPrivate: boolean;
  ro: boolean;
  reactWhenReadOnly: boolean;
  /** Types of system messages. */
  hiddenTypes: string[];
  encrypted: boolean;
};

type Field = keyof RoomForm;

/** What the user made of a field, and what it showed before. Once it is saved, it stands until the room changes. */
type Edit<Value> = { from: Value; to: Value; savedOver?: Value };

export type Edits = { [F in Field]?: Edit<RoomForm[F]> };

type Room = Partial<
  Pick<
    SubscriptionRecord,
    | 't'
    | 'description'
    | 'topic'
    | 'announcement'
    | 'joinCodeRequired'
    | 'ro'
    | 'reactWhenReadOnly'
    | 'sysMes'
    | 'encrypted'
  >
>;

export const readRoom = (room: Room, title: string): RoomForm => ({
  name: title,
  description: room.description ?? '',
  topic: room.topic ?? '',
  announcement: room.announcement ?? '',
  joinCode: room.joinCodeRequired ? KEPT_CODE : '',
  isPrivate: room.t === 'p',
  ro: Boolean(room.ro),
  reactWhenReadOnly: Boolean(room.reactWhenReadOnly),
  hiddenTypes: Array.isArray(room.sysMes) ? room.sysMes : [],
  encrypted: Boolean(room.encrypted),
});

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

const holds = (edit: Edit<unknown>, stored: unknown) =>
  edit.savedOver === undefined || isSame(edit.savedOver, stored);

/** The stored room with the user's changes over it. */
export function showForm(stored: RoomForm, edits: Edits): RoomForm {
  const held = Object.entries(edits).filter(([field, edit]) => holds(edit, stored[field as Field]));
  return { ...stored, ...Object.fromEntries(held.map(([field, { to }]) => [field, to])) };
}

export function editField<F extends Field>(
  edits: Edits,
  stored: RoomForm,
  field: F,
  value: RoomForm[F],
): Edits {
  const edit = edits[field] as Edit<RoomForm[F]> | undefined;
  const from = edit && holds(edit, stored[field]) ? edit.from : stored[field];
  return { ...edits, [field]: { from, to: value } };
}

const isChange = ({ from, to }: Edit<unknown>) => !isSame(from, to);

/** After a save: the room's own news of it may be there already, or still to come. */
export const keepSaved = (edits: Edits, stored: RoomForm): Edits =>
  Object.fromEntries(
    Object.entries(edits).map(([field, edit]) => [
      field,
      isChange(edit) ? { from: edit.to, to: edit.to, savedOver: stored[field as Field] } : edit,
    ]),
  );

const SETTINGS = {
  name: 'roomName',
  description: 'roomDescription',
  topic: 'roomTopic',
  announcement: 'roomAnnouncement',
  joinCode: 'joinCode',
  isPrivate: 'roomType',
  ro: 'readOnly',
  reactWhenReadOnly: 'reactWhenReadOnly',
  hiddenTypes: 'systemMessages',
  encrypted: 'encrypted',
} as const;

/** What the user changed, as the server takes it. */
export const changedSettings = (edits: Edits) =>
  Object.fromEntries(
    Object.entries(edits)
      .filter(([, edit]) => isChange(edit))
      .map(([field, { to }]) => [SETTINGS[field as Field], field === 'isPrivate' ? (to ? 'p' : 'c') : to]),
  );
