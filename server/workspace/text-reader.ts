/*
 * Works out the fields of a message that follow from its text. Patterns pick out names and
 * addresses, which are then looked up in the users, rooms, messages and web pages handed to the
 * constructor. Each address is first tried as a quote of another message; only where that yields
 * none does it get the data of a web page. The caller receives the fields, and the message itself
 * stays as it is.
 */
import type { Messages } from './messages';
import type { Rooms } from './rooms';
import type { Attachment, Author, Link, Message } from './types';
import { author, type Users } from './users';

const USER_MENTION = /(?:^|\s)@([\w.-]*\w)/g;
const ROOM_MENTION = /(?:^|\s)#([^\s#,.!?，。！？、；：）】]+)/g;
const ADDRESS = /https?:\/\/[^\s<>"'()，。！？、；）】]+/g;

/** How many quotes inside quotes are kept. */
const QUOTE_DEPTH = 2;

/** Finds out whom and what a text refers to: people, rooms, web pages, and messages that it quotes. */
export class TextReader {
  constructor(
    private users: Users,
    private rooms: Rooms,
    private messages: Messages,
    private webPages: Map<string, Record<string, string>>,
  ) {}

  read(
    { msg, attachments = [] }: Message,
    writer: Author,
  ): Pick<Message, 'mentions' | 'channels' | 'urls' | 'attachments'> {
    const links = (msg.match(ADDRESS) ?? []).map((url) => ({ url, quote: this.quoteOf(url, writer) }));
    const quotes = links.flatMap(({ quote }) => quote ?? []);
    // Quotes are built afresh from the links, so earlier ones among the attachments are dropped.
    // Otherwise reading a message again would double them.
    const shown = [...quotes, ...attachments.filter(({ message_link }) => !message_link)];
    return {
      mentions: this.mentionsIn(msg),
      channels: this.channelsIn(msg),
      urls:
        links.length > 0
          ? links.map(({ url, quote }): Link => (quote ? { url, ignoreParse: true } : this.linkTo(url)))
          : undefined,
      attachments: shown.length > 0 ? shown : undefined,
    };
  }

  private mentionsIn(text: string): Message['mentions'] {
    const names = new Set(Array.from(text.matchAll(USER_MENTION), ([, name = '']) => name));
    // The two group words come before the lookup and serve as their own ids; names without a user
    // yield nothing.
    return [...names].flatMap((name) => {
      if (name === 'all' || name === 'here') return [{ _id: name, username: name }];
      const user = this.users.named(name);
      return user ? [author(user)] : [];
    });
  }

  private channelsIn(text: string): Message['channels'] {
    const names = new Set(Array.from(text.matchAll(ROOM_MENTION), ([, name = '']) => name));
    return [...names].flatMap((name) => {
      const room = this.rooms.named(name);
      return room && room.t !== 'd' ? [{ _id: room._id, name: room.name ?? name }] : [];
    });
  }

  private linkTo(url: string): Link {
    const meta = this.webPages.get(url);
    if (!meta) return { url };
    const { protocol, host, hostname, pathname } = new URL(url);
    return {
      url,
      parsedUrl: { protocol, host, hostname, pathname },
      meta,
      headers: { contentType: 'text/html; charset=utf-8' },
    };
  }

  /** The message that a link leads to, unless the writer may not read it. */
  private quoteOf(url: string, writer: Author): Attachment | undefined {
    if (!URL.canParse(url)) return undefined;
    const quoted = this.messages.get(new URL(url).searchParams.get('msg') ?? '');
    if (!quoted || !this.rooms.mayRead(quoted.rid, writer)) return undefined;
    return {
      message_link: url,
      text: quoted.msg,
      author_name: quoted.u.name,
      author_icon: `/avatar/${encodeURIComponent(quoted.u.username)}`,
      ts: quoted.ts,
      attachments: cutQuotes(quoted.attachments, QUOTE_DEPTH - 1),
    };
  }
}

/**
 * Files stay at every level, quotes only while the depth is above 0. When B is quoted, its
 * attachments are cut with depth 1: its quote of C stays, but C's attachments are cut with 0, so a
 * quote of D inside C goes.
 */
function cutQuotes(attachments: Attachment[] = [], depth: number): Attachment[] {
  return attachments
    .filter(({ message_link }) => !message_link || depth > 0)
    .map((attachment) =>
      attachment.message_link
        ? { ...attachment, attachments: cutQuotes(attachment.attachments, depth - 1) }
        : attachment,
    );
}
