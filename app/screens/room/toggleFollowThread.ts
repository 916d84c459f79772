import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { showFailure } from '@/lib/showFailure';
import { getContext } from '@/sync/context';
import { LISTENER } from '@/ui/Toast';

/** Starts or ends that the user hears of new replies in a thread. */
export async function toggleFollowThread(isFollowing: boolean, tmid: string) {
  try {
    await getContext()?.client.toggleFollowMessage(tmid, !isFollowing);
    const message = i18n.t(isFollowing ? 'Unfollowed_thread' : 'Following_thread');
    AppEventEmitter.emit(LISTENER, { message });
  } catch (error) {
    showFailure(error);
  }
}
