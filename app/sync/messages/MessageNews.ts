import { oneFor } from '@/lib/oneFor';
import type { ServerContext } from '../context';
import type { Time } from '../syncTime';
import type { MessagePayload } from './types';

const toMilliseconds = (time: unknown) => new Date((time ?? 0) as Time).getTime() || 0;

export type Deletion = { _id: string; _deletedAt?: unknown };

/**
 * What this session has heard of the messages of one server, whose answers may be older than what its live stream has
 * told since.
 */
class MessageNews {
  private changedAt = new Map<string, number>();
  /** When, as far as the server has said. */
  private deletedAt = new Map<string, number>();
  /** The server's time, as far as it is known. */
  latest = 0;
  /** When rooms were last up to date of which the user is no member: nothing else is stored of those. */
  readonly syncedAt = new Map<string, Date>();

  remove({ _id, _deletedAt }: Deletion) {
    this.deletedAt.set(_id, toMilliseconds(_deletedAt) || Infinity);
  }

  /** For a server that was restored from a backup, and tells again what was true before. */
  forget() {
    this.changedAt.clear();
    this.deletedAt.clear();
  }

  isDeleted = (id: string) => this.deletedAt.has(id);

  /** Answers what tells, later too, whether this is still the latest that is known of the message. */
  note({ _id, _updatedAt }: MessagePayload): () => boolean {
    const changedAt = toMilliseconds(_updatedAt);
    this.latest = Math.max(this.latest, changedAt);
    if (changedAt > (this.changedAt.get(_id) ?? 0)) this.changedAt.set(_id, changedAt);
    // Without a date it can only be taken as it comes.
    // What seemed to have failed may be sent again after it had arrived and was deleted elsewhere.
    const isThere = () => changedAt > (this.deletedAt.get(_id) ?? -1);
    return () => isThere() && (!changedAt || changedAt === this.changedAt.get(_id));
  }
}

export const getNews = oneFor((_: ServerContext) => new MessageNews());
