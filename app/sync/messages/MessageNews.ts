import { oneFor } from '@/lib/oneFor';
import type { ServerContext } from '../context';
import type { Time } from '../syncTime';
import type { MessagePayload } from './types';

const toMilliseconds = (time: unknown) => new Date((time ?? 0) as Time).getTime() || 0;

/**
 * What this session has heard of the messages of one server, whose answers may be older than what its live stream has
 * told since.
 */
class MessageNews {
  private changedAt = new Map<string, number>();
  private deleted = new Set<string>();
  /** The server's time, as far as it is known. */
  latest = 0;
  /** When rooms were last up to date of which the user is no member: nothing else is stored of those. */
  readonly syncedAt = new Map<string, Date>();

  remove(id: string) {
    this.deleted.add(id);
  }

  isDeleted = (id: string) => this.deleted.has(id);

  /** Answers what tells, later too, whether this is still the latest that is known of the message. */
  note({ _id, _updatedAt }: MessagePayload): () => boolean {
    const changedAt = toMilliseconds(_updatedAt);
    this.latest = Math.max(this.latest, changedAt);
    if (changedAt > (this.changedAt.get(_id) ?? 0)) this.changedAt.set(_id, changedAt);
    // Without a date it can only be taken as it comes.
    return () => !this.deleted.has(_id) && (!changedAt || changedAt === this.changedAt.get(_id));
  }
}

export const getNews = oneFor((_: ServerContext) => new MessageNews());
