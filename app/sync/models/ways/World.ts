import { Page, ROOMS, serveUploads } from './Page';
import { type Arrival, payload, Server } from './Server';

export const URLS = ['http://a', 'http://b'];

/** A text or file that somebody has sent, under a name of its own in its room. */
export type Thing = {
  name: string;
  isFile: boolean;
  server: string;
  rid: string;
  tmid?: string;
  userId: string;
  /** Given up by the user, or told to them as not sent. */
  ended?: { at: number; why: string };
  /** Its user has begun to give it up or to log out, or another to log in, and nobody knows how far that got. */
  isLetGo?: boolean;
  /** Sent to several rooms at once. */
  isInGroup?: boolean;
};

export class World {
  readonly servers: Server[];
  /** Two pages of the app, and the share window. */
  readonly pages: Page[];
  readonly things: Thing[] = [];

  constructor() {
    const tell = (server: Server, arrival: Arrival) => this.tell(server, arrival);
    this.servers = URLS.map((url) => new Server(url, tell));
    this.pages = [new Page(this.servers), new Page(this.servers), new Page(this.servers, true)];
    serveUploads(this.servers);
  }

  /** Pages hear of what is new in their rooms. */
  private tell(server: Server, arrival: Arrival) {
    for (const page of this.pages) {
      if (!page.isIn || page.isShareWindow || page.server !== server || !server.isUp) continue;
      const { app, context } = page;
      page.start(() => app.storeMessages(context!, arrival.rid, { update: [payload(arrival) as never] }));
    }
  }

  /** What the user of a page is about to send. */
  add({ context, user }: Page, isFile: boolean, room = 0, isReply = false, name?: string): Thing {
    const rid = ROOMS[room]!;
    const thing: Thing = {
      name: name ?? `${isFile ? 'file' : 'text'} ${this.things.length + 1}.`,
      ...{ isFile, rid, server: context!.server, userId: user.id! },
      ...(isReply && { tmid: `head of ${rid}` }),
    };
    this.things.push(thing);
    return thing;
  }

  find = (name: string | null | undefined, rid: string | null) =>
    this.things.find((thing) => thing.name === name && thing.rid === rid);

  end(thing: Thing | undefined, why: string) {
    if (thing) thing.ended ??= { at: Date.now(), why };
  }
}
