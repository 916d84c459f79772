/*
 * Finds out who a direct conversation is with and feeds that person's card. The user's ID comes
 * from the given member or from the room, and with it the profile, the project groups and the
 * locally stored user are looked up. Whatever is known first fills the card, and the server's
 * profile takes precedence over the local one. Pressing the button or a group leads through
 * useOpening to openAbove.
 */
import { Q } from '@nozbe/watermelondb';

import type { ServerUser } from '@/client/operations/types';
import { useQuery } from '@/database';
import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { getUidDirectMessage } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { Failure } from '@/platform/failure';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import { findConversation } from '@/sync/rooms/findConversation';
import type { RoomItem } from '@/sync/rooms/goRoom';
import { getRoomSummary } from '@/sync/rooms/lookups';

import { useStoredRoom } from '../storedRoom';
import { tellRefusal } from './noAccess';
import { PersonCard } from './PersonCard';
import { openAbove, useOpening } from './useOpening';

/** Someone's card, with the project groups that they have made. */
export function PersonInfo({ navigation, route }: ScreenProps<'RoomInfoView'>) {
  const { rid, room: given, member } = route.params;
  const { room: stored } = useStoredRoom(rid);
  const { uids, usernames } = stored ?? given ?? {};
  const ownId = useAppSelector((state) => getUserSelector(state).id);
  // The member that navigation passed wins; otherwise the ID is derived from the room's uids and
  // usernames and the user's own ID.
  const userId = member?._id ?? getUidDirectMessage({ rid, t: 'd', uids, usernames }, ownId);
  const open = (item: RoomItem) => openAbove(navigation, item);
  // Two separate openings, so that opening a group doesn't show progress on the message button.
  const conversation = useOpening(navigation, open);
  const group = useOpening(navigation, open);

  const asked = useAnswer(member?._id ? undefined : userId, ({ client }) => client.getUserInfo(userId!));
  const groups = useAnswer(userId, ({ client }) => client.getUserProjectGroups(userId!));
  // The local user fills in username and name until the server answers, and afterwards wherever
  // its answer lacks them.
  const met = useQuery(userId ? getContext()?.database.get('users').query(Q.where('id', userId)) : undefined)
    .rows?.[0];
  const known: Partial<ServerUser> | undefined = member?._id ? member : asked.answer?.user;
  const { username = met?.username, name = met?.name ?? undefined, customFields } = known ?? {};

  const startConversation = () =>
    conversation.openRoom(
      (context) => stored ?? findConversation(context, { _id: userId, username, name }),
      (error) => {
        // A cancelled opening ends silently and a Failure is shown as it is. Any other error is
        // reported as not being allowed to create direct messages.
        if (isCancelled(error)) return;
        if (error instanceof Failure) return showFailure(error);
        const message = i18n.t('error-action-not-allowed', { action: i18n.t('Create_Direct_Messages') });
        AppEventEmitter.emit('Toast', { message });
      },
    );

  // Asks again only what failed, so an answer that has already come is not fetched twice.
  const retry = () => [asked, groups].forEach(({ error, retry }) => error !== undefined && retry());
  // Groups are held back until the profile is known, even if they arrive first; until then the
  // card gets undefined and shows loading or the failure. The message button needs a stored room
  // or a username to work with.
  return (
    <PersonCard
      userId={userId}
      username={username ?? stored?.name}
      name={name ?? stored?.fname}
      customFields={customFields}
      onMessage={stored || username ? startConversation : undefined}
      isOpening={conversation.isOpening}
      groups={known && groups.answer}
      onGroupPress={(id) => group.openRoom((context) => getRoomSummary(context, id), tellRefusal)}
      failure={asked.failure ?? groups.failure}
      onRetry={retry}
    />
  );
}
