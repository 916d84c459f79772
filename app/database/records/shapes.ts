import type { Attachment, LastMessage, LinkPreview, PersonRef, Reaction, Translation } from './types';

/**
 * What a server or an app on it sends may hold anything, and so may what was stored of it. Each of these answers the part
 * that has the expected shape, and nothing where there is none.
 */
type Read<T> = (value: unknown) => T | undefined;

const text: Read<string> = (value) =>
  typeof value === 'number' ? String(value) : typeof value === 'string' ? value : undefined;

const number: Read<number> = (value) => (Number.isFinite(value) ? (value as number) : undefined);

const time: Read<Date | string> = (value) => {
  const isTime = value instanceof Date || typeof value === 'string' || typeof value === 'number';
  return isTime && !Number.isNaN(new Date(value).getTime()) ? (value as Date | string) : undefined;
};

const list =
  <T>(read: Read<T>): Read<T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((each) => each !== undefined) : undefined;

/** Fields that are not named stay as they are; the required ones must be there. */
function record<T extends object>(fields: { [Name in keyof T]?: Read<T[Name]> }, required: (keyof T)[] = []) {
  const readers = Object.entries(fields) as [keyof T, Read<T[keyof T]>][];
  return (value: unknown): T | undefined => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
    const result = { ...value } as T;
    for (const [name, read] of readers) {
      if (!(name in result)) continue;
      const found = read(result[name]);
      if (found === undefined) delete result[name];
      else result[name] = found;
    }
    return required.every((name) => name in result) ? result : undefined;
  };
}

export const readText = text;
export const readTime = time;
export const readTexts = list(text);

export const readPerson = record<PersonRef>({ _id: text, username: text, name: text });
export const readPeople = list(readPerson);

export const readRooms = list(record<{ _id: string; name: string }>({ _id: text, name: text }, ['name']));

const readAttachment: Read<Attachment> = record<Attachment>({
  type: text,
  title: text,
  title_link: text,
  description: text,
  text,
  color: text,
  author_name: text,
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
  attachments: (value) => readAttachments(value),
});
export const readAttachments = list(readAttachment);

export const readPreviews = list(
  record<LinkPreview>({ title: text, description: text, image: text, url: text }, ['url']),
);

export const readReactions = list(
  record<Reaction>({ emoji: text, usernames: readTexts }, ['emoji', 'usernames']),
);

export const readTranslations = list(
  record<Translation>({ language: text, value: text }, ['language', 'value']),
);

export const readLastMessage = record<LastMessage>({ msg: text, t: text, u: readPerson });
