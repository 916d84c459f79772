/*
 * Builds the readers that JSON columns pass their values through, from small ones for texts,
 * names, numbers and times. `record` leaves out a part of the wrong kind and keeps properties it
 * has no reader for. The parts in its second argument are needed: without one of them the whole
 * record is refused, and `list` then drops it.
 */
import { list, name, number, type Read, record, text, time } from '@/lib/shapes';

import type {
  Attachment,
  LastMessage,
  LinkPreview,
  PersonRef,
  Reaction,
  Refused,
  Translation,
} from './types';

export const readText = text;
export const readTime = time;
export const readTexts = list(text);

export const readPerson = record<PersonRef>({ _id: text, username: text, name });
export const readPeople = list(readPerson);

export const readRooms = list(record<{ _id: string; name: string }>({ _id: text, name: text }, ['name']));

/**
 * Enough for an `rgba()` whose alpha has sixteen decimals, which takes 39.
 */
const LONGEST_COLOR = 40;

/** What looks for the channels in a colour tries every way to part its digits: with two hundred of them it never ends. */
const readColor: Read<string> = (value) => {
  const color = text(value);
  return color && color.length <= LONGEST_COLOR ? color : undefined;
};

const readAttachment: Read<Attachment> = record<Attachment>({
  type: text,
  title: name,
  title_link: text,
  description: text,
  text,
  color: readColor,
  author_name: name,
  author_link: text,
  message_link: text,
  ts: time,
  image_url: text,
  image_type: text,
  image_dimensions: record<{ width?: number; height?: number }>({ width: number, height: number }),
  audio_url: text,
  video_url: text,
  video_type: text,
  video_size: number,
  fields: list(record<{ title?: string; value?: string }>({ title: text, value: text })),
  // Wrapped in a function because `readAttachments` is made from this very reader and has no value
  // yet while this line is evaluated. It lets quotes within quotes be read too.
  attachments: (value) => readAttachments(value),
});
export const readAttachments = list(readAttachment);

export const readPreviews = list(
  record<LinkPreview>({ title: name, description: text, image: text, url: text }, ['url']),
);

export const readReactions = list(
  record<Reaction>({ emoji: text, usernames: readTexts }, ['emoji', 'usernames']),
);

export const readTranslations = list(
  record<Translation>({ language: text, value: text }, ['language', 'value']),
);

/**
 * Only these three are checked. The rest passes as it came, among it `_updatedAt`, which the
 * setter of `lastMessage` needs to tell a repeated message from a changed one.
 */
export const readLastMessage = record<LastMessage>({ msg: text, t: text, u: readPerson });

/**
 * The empty shape asks of `data` only that it is a record, whatever is in it.
 */
export const readRefusal = record<Refused>({ status: number, data: record<Record<string, unknown>>({}) });
