import type { CustomField } from '@/client/operations/types';

import type { LivechatEditParams } from './types';

/** What the user typed, by field. One that was not touched is absent, and stays as it is on the server. */
export type Typed = Record<string, string>;

/** A custom field may be called like one of the others. */
export const fieldKey = ({ scope, _id }: Pick<CustomField, 'scope' | '_id'>) => `${scope}:${_id}`;

const pickFields = (typed: Typed, scope: CustomField['scope']) =>
  Object.fromEntries(
    Object.entries(typed)
      .filter(([key]) => key.startsWith(`${scope}:`))
      .map(([key, value]) => [key.slice(scope.length + 1), value]),
  );

const pickTouched = (typed: Typed, ...fields: string[]) =>
  Object.fromEntries(fields.flatMap((field) => (field in typed ? [[field, typed[field]!.trim()]] : [])));

/** Servers pass over an empty name, while other fields can be emptied. */
export const lacksName = ({ name }: Typed) => name?.trim() === '';

/** The visitor and the conversation as the server takes them. */
export const readChanges = ({ rid, room, roomUser }: LivechatEditParams, typed: Typed, tags: string[]) => ({
  visitor: {
    _id: roomUser._id,
    // Text messages go to that very number.
    ...pickTouched(typed, 'name', 'email', ...(room.sms ? [] : ['phone'])),
    livechatData: pickFields(typed, 'visitor'),
  },
  conversation: {
    _id: rid,
    ...pickTouched(typed, 'topic'),
    tags,
    livechatData: pickFields(typed, 'room'),
  },
});

/** At the end, where a tag stands only once. */
export const addTag = (tags: string[], tag: string) => [...tags.filter((other) => other !== tag), tag];
