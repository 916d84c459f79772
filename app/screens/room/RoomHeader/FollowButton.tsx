/*
 * A header button that shows whether the user follows a thread and switches it. The state is read
 * from the thread's stored replies, not kept here, so a press only sends the request and the icon
 * turns when the record does.
 */
import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import * as HeaderButton from '@/ui/HeaderButton';

import { useThreadHead } from '../list/useThreadHead';
import { toggleFollowThread } from '../toggleFollowThread';

/**
 * Kept outside the component so that each render passes the same array. It names the column that
 * the button depends on.
 */
const COLUMNS = ['replies'];

/** Whether the user hears of new replies in the thread. */
export function FollowButton({ rid, tmid }: { rid?: string; tmid: string }) {
  const userId = useAppSelector((state) => getUserSelector(state).id) ?? '';
  // With replies ['a', 'b'], user 'b' is following and user 'c' is not.
  const head = useThreadHead(getContext(), { rid, tmid }, COLUMNS);
  // Until the thread is known, most likely: one opens what one takes part in.
  const isFollowing = !head || Boolean(head.replies?.includes(userId));
  return (
    <HeaderButton.Container>
      <HeaderButton.Item
        iconName={isFollowing ? 'notification' : 'notification-disabled'}
        accessibilityLabel={i18n.t(isFollowing ? 'Unfollowed_thread' : 'Following_thread')}
        onPress={() => {
          logEvent(events.ROOM_TOGGLE_FOLLOW_THREADS);
          void toggleFollowThread(isFollowing, tmid);
        }}
        testID={isFollowing ? 'room-view-header-unfollow' : 'room-view-header-follow'}
      />
    </HeaderButton.Container>
  );
}
