import { findRecord } from '@/database';
import { name as readName } from '@/lib/shapes';
import { refusalStatus } from '@/platform/refusal';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import { awaitLogin } from '../awaitLogin';
import type { ServerContext } from '../context';
import { getRoomSummary } from '../rooms/lookups';

/** Not every kind of room has a list of its files. */
const HAS_NONE = [400, 403, 404];

/**
 * The server's files that an upload may have become although no answer came: the page may have ended before, and a phone's
 * system finishes uploads without the app. The oldest comes first. Rejects when the server can't be asked.
 */
export async function findArrived(context: ServerContext, path: string): Promise<string[]> {
  const upload = await findRecord(context.database.get('uploads'), path);
  if (!upload?.begunAt) return [];
  await awaitLogin();
  const { rid, t } = await getRoomSummary(context, upload.subscription.id!);
  const { id: userId } = getUserSelector(store.getState());
  // As names of the server's are read.
  const wantedName = readName(upload.name);
  const since = upload.begunAt.getTime();
  const found: string[] = [];
  for (let offset = 0; ;) {
    const { files, total } = await context.client.getFiles(rid, t!, offset).catch((error) => {
      if (HAS_NONE.includes(refusalStatus(error)!)) return { files: [], total: 0 };
      throw error;
    });
    const recent = files.filter(({ uploadedAt }) => new Date(uploadedAt).getTime() > since);
    for (const { _id, name, size, user, userId: sender = user?._id } of recent) {
      if (sender === userId && name === wantedName && (size ?? upload.size) === upload.size)
        found.unshift(_id);
    }
    offset += files.length;
    if (!recent.length || recent.length < files.length || !(offset < total)) return found;
  }
}
