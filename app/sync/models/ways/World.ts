import { jump } from '../clock';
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

/** A text is given up after a minute without an answer, and a try may take some seconds. */
const SHORT_BREAK = 45_000;

export class World {
  readonly servers: Server[];
  /** Two pages of the app, and the share window. */
  readonly pages: Page[];
  readonly things: Thing[] = [];
  /** Since when there has been no line, not counting the time in which the user was in another app. */
  brokenSince?: number;
  hadLongBreak = false;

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

  cut() {
    this.brokenSince ??= Date.now();
    for (const server of this.servers) server.cut();
    for (const { app, context } of this.openPages) if (context) app.store.dispatch(app.disconnect());
  }

  bringBack() {
    if (Date.now() - (this.brokenSince ?? Infinity) > SHORT_BREAK) this.hadLongBreak = true;
    this.brokenSince = undefined;
    for (const server of this.servers) server.isUp = true;
    for (const page of this.pages) if (page.isIn) page.start(() => page.connect());
  }

  /** The user is in another app: a phone sleeps then, and breaks off what is under way. */
  sleep(time: number) {
    const hadLine = this.brokenSince === undefined;
    const tell = (type: 'BACKGROUND' | 'FOREGROUND') =>
      this.openPages.forEach(({ app }) => app.store.dispatch({ type: app.APP_STATE[type] } as never));
    tell('BACKGROUND');
    this.cut();
    jump(time);
    this.brokenSince! += time;
    tell('FOREGROUND');
    if (hadLine) this.bringBack();
  }

  private get openPages() {
    return this.pages.filter(({ slot }) => slot);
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
