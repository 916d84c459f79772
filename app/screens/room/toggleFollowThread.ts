import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { showFailure } from '@/lib/showFailure';
import { getContext } from '@/sync/context';
import { followThread } from '@/sync/messages/followThread';

/** The threads that the server is being told of. */
const asked = new Set<string>();

/** Starts or ends that the user hears of new replies in a thread. */
export async function toggleFollowThread(isFollowing: boolean, tmid: string) {
  const context = getContext();
  if (!context || asked.has(tmid)) return;
  asked.add(tmid);
  try {
    await followThread(context, tmid, !isFollowing);
    const message = i18n.t(isFollowing ? 'Unfollowed_thread' : 'Following_thread');
    AppEventEmitter.emit('Toast', { message });
  } catch (error) {
    showFailure(error);
  } finally {
    asked.delete(tmid);
  }
}
