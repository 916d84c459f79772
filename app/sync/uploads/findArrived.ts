import { findRecord } from '@/database';
import { name as readName } from '@/lib/shapes';
import { refusalStatus } from '@/platform/refusal';

import { awaitLogin } from '../awaitLogin';
import type { ServerContext } from '../context';
import { getRoomSummary } from '../rooms/lookups';

/** Not every kind of room has a list of its files. */
const HAS_NONE = [400, 403, 404];

type Sought = {
  rid: string;
  file: { name?: string | null; size: number };
  /** When it was first tried, by the server's clock. */
  begunAt: Date;
};

/**
 * The user's files in a room that an upload may have become although no answer came. The oldest comes first. Rejects when the
 * server can't be asked.
 */
export async function findSent(context: ServerContext, { rid, file, begunAt }: Sought): Promise<string[]> {
  await awaitLogin(context);
  const { t } = await getRoomSummary(context, rid);
  // As names of the server's are read.
  const wantedName = readName(file.name);
  const since = begunAt.getTime();
  const found: string[] = [];
  for (let offset = 0; ;) {
    const { files, total } = await context.client.getFiles(rid, t!, offset).catch((error) => {
      if (HAS_NONE.includes(refusalStatus(error)!)) return { files: [], total: 0 };
      throw error;
    });
    const recent = files.filter(({ uploadedAt }) => new Date(uploadedAt).getTime() > since);
    for (const { _id, name, size, user, userId: sender = user?._id } of recent) {
      if (sender === context.database.person && name === wantedName && (size ?? file.size) === file.size)
        found.unshift(_id);
    }
    offset += files.length;
    if (!recent.length || recent.length < files.length || !(offset < total)) return found;
  }
}

/** The same for an upload that has a row: its page may have ended, and a phone's system finishes uploads without the app. */
export async function findArrived(context: ServerContext, path: string): Promise<string[]> {
  const upload = await findRecord(context.database.get('uploads'), path);
  if (!upload?.begunAt) return [];
  return findSent(context, { rid: upload.subscription.id!, file: upload, begunAt: upload.begunAt });
}
