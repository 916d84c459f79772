import {
  type Attachment,
  type LinkPreview,
  type Reaction,
  readAttachments,
  readText,
  readTexts,
  readTime,
  type Translation,
} from '@/database';
import { MessageStatus } from '@/lib/messageStatus';
import { id, isRecord } from '@/lib/shapes';

import type { MessagePayload } from './types';

type Meta = Partial<Record<string, unknown>>;

/** A link of a message with what the server found at its address. */
type Link = {
  url: string;
  meta?: Meta;
  parsedUrl?: { protocol?: string; host?: string };
  ignoreParse?: boolean;
};

const isPreview = (link: Link | LinkPreview): link is LinkPreview => '_id' in link;

/** Whether it can be stored and has a place among others: all else that is odd about a message is left out of it. */
export const isMessage = (value: unknown): value is MessagePayload =>
  isRecord(value) && !!id(value._id) && !!id(value.rid) && readTime(value.ts) !== undefined;

/** A page that says a thing several times over has a list in its place. */
const firstText = (...values: unknown[]) => values.map(readText).find(Boolean);

function findImage({ ogImage, twitterImage, oembedThumbnailUrl }: Meta, page: Link['parsedUrl']) {
  const image = firstText(readText(ogImage)?.replaceAll('&amp;', '&'), twitterImage, oembedThumbnailUrl);
  if (!image || !page) return image;
  if (image.startsWith('//')) return `${page.protocol}${image}`;
  return image.startsWith('/') && page.host ? `${page.protocol}//${page.host}${image}` : image;
}

function toPreview({ url, meta = {}, parsedUrl }: Link, index: number): LinkPreview {
  const { ogTitle, twitterTitle, title, pageTitle, oembedTitle } = meta;
  const { ogDescription, twitterDescription, description, oembedAuthorName } = meta;
  return {
    _id: index,
    title: firstText(ogTitle, twitterTitle, title, pageTitle, oembedTitle),
    description: firstText(ogDescription, twitterDescription, description, oembedAuthorName),
    image: findImage(meta, parsedUrl),
    url,
  };
}

/** The previews of those links that have one. Links that are previews already stay as they are. */
export const parseMessageUrls = (links: (Link | LinkPreview)[]): LinkPreview[] =>
  links
    .filter((link) => isRecord(link) && (isPreview(link) || (isRecord(link.meta) && !link.ignoreParse)))
    .map((link, index) => (isPreview(link) ? link : toPreview(link, index)));

const normalizeAttachments = (attachments: unknown): Attachment[] =>
  (readAttachments(attachments) ?? []).map((attachment) => ({
    ...attachment,
    fields: attachment.fields ?? [],
    ...(attachment.ts && { ts: new Date(attachment.ts) }),
    attachments: normalizeAttachments(attachment.attachments),
  }));

function normalizeReactions({ _id, reactions }: MessagePayload): Reaction[] {
  if (Array.isArray(reactions)) return reactions;
  if (!isRecord(reactions)) return [];
  return Object.entries(reactions).map(([emoji, reaction]) => ({
    _id: _id + emoji,
    emoji,
    usernames: (isRecord(reaction) && readTexts(reaction.usernames)) || [],
  }));
}

/**
 * Brings a message of the server's into the shape that is stored, in place. Every one passes through here before it is
 * stored; one that has the shape keeps it, since the last message of a room comes here from more than one side.
 */
export function buildMessage(message: MessagePayload): MessagePayload {
  const { _id, translations, urls, starred } = message;
  message.status = MessageStatus.SENT;
  // Whatever is stored with it is found by this.
  if (!id(message.tmid)) delete message.tmid;
  message.attachments = normalizeAttachments(message.attachments);
  message.reactions = normalizeReactions(message);
  message.unread ??= false;
  if (isRecord(translations) && Object.keys(translations).length) {
    message.translations = Object.entries(translations).map(([language, value]): Translation => ({
      _id: _id + language,
      language,
      value: String(value),
    }));
    message.autoTranslate = true;
  }
  message.urls = Array.isArray(urls) ? parseMessageUrls(urls) : [];
  message._updatedAt = new Date();
  // The server lists the users who starred it.
  if (starred) message.starred = !Array.isArray(starred) || starred.length > 0;
  return message;
}
