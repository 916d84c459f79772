import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import type { ServerContext } from '../context';
import { findCopies } from './messageTables';

/** Starts or ends that the user hears of new replies in a thread. It shows once the server has agreed; else this fails. */
export async function followThread(context: ServerContext, tmid: string, shouldFollow: boolean) {
  const { client, database } = context;
  const userId = getUserSelector(store.getState()).id;
  await client.toggleFollowMessage(tmid, shouldFollow);
  if (!userId) return;
  await database.write(async () => {
    const heads = await findCopies(context, [tmid]);
    await database.batch(
      heads.map((head) =>
        head.prepareUpdate((row) => {
          const others = (row.replies ?? []).filter((id) => id !== userId);
          row.replies = shouldFollow ? [...others, userId] : others;
        }),
      ),
    );
  });
}
