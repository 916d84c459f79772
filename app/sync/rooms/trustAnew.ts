import { logError } from '@/lib/log';

import { getCustomEmojis } from '../catalogues/customEmojis';
import { getPermissions } from '../catalogues/permissions';
import type { ServerContext } from '../context';
import { getNews } from '../messages/MessageNews';
import { untilAnswered } from '../untilAnswered';
import { doubtStored } from './outdated';

/** A server that was restored from a backup is right in all it tells, also where what is stored here is newer. */
export async function trustAnew(context: ServerContext) {
  getNews(context).forget();
  const rids = await context.database.get('subscriptions').query().fetchIds();
  for (const rid of rids) doubtStored(context, rid);
  untilAnswered(context, 'permissions', () => getPermissions(context, true)).catch(logError);
  untilAnswered(context, 'customEmojis', () => getCustomEmojis(context, true)).catch(logError);
}
