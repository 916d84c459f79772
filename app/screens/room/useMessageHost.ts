/*
 * Builds the one object through which message rows read their settings and hand back what is
 * pressed on them. The store and the room supply the values to draw, while the handlers are
 * memoized apart and look up the screen's newest options through a ref as they run. A new callback
 * from the screen therefore reaches the next press without giving the rows a new object. A press
 * on a thread goes through findThread, which turns the message into params for the screen's push.
 */
import { useEffect, useMemo } from 'react';
import { shallowEqual } from 'react-redux';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { isUnreadable } from '@/lib/e2e';
import { events, logEvent } from '@/lib/log';
import { canAutoTranslate, getUserRoles } from '@/lib/roles';
import { findMessageId, makeThreadName } from '@/lib/rooms';
import { useLatest } from '@/lib/useLatest';
import { NavigationService } from '@/navigation/NavigationService';
import { joinCall } from '@/screens/call/joinCall';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { MessageHost } from '@/screens/message/MessageHost';
import { voicePlayer } from '@/screens/message/parts/voice/voicePlayer';
import { getBadgeColor } from '@/screens/shared/unreadColors';
import { type RootState, useAppDispatch, useAppSelector } from '@/store';
import { replyBroadcast } from '@/store/actions/messages';
import { getUserSelector } from '@/store/selectors';
import type { BroadcastMessage } from '@/store/types';
import { triggerBlockAction } from '@/sync/blocks';
import { getContext } from '@/sync/context';
import { getThreadName, toldTitle } from '@/sync/messages';
import type { RoomParams } from '@/sync/rooms/goRoom';
import { useTheme } from '@/theme';
import { useOnePress } from '@/ui/useOnePress';

import { openRoomInfo } from './openRoomInfo';
import { toggleFollowThread } from './toggleFollowThread';

type Options = {
  room: Partial<SubscriptionRecord> & { rid: string };
  params: RoomParams;
  push: (params: RoomParams) => void;
  jumpToMessage: (id: string) => void;
  onLongPress: (message: RowMessage) => void;
  onErrorPress: (message: RowMessage) => void;
  onReactionPress: (emoji: string, messageId: string) => void;
  onReactionLongPress: (message: RowMessage) => void;
  reactionInit: (message: RowMessage) => void;
};

/**
 * Returns a new object at each call, so it relies on shallowEqual where it is used. A field that
 * were itself built anew here, such as a nested user object, would rebuild the host at each store
 * change.
 */
const selectSettings = (state: RootState) => {
  const { settings, permissions, login, share, server } = state;
  const { id, username, token, name } = getUserSelector(state);
  return {
    id,
    username,
    token,
    name,
    baseUrl: server.server,
    groupingPeriod: settings.Message_GroupingPeriod as number | undefined,
    timeFormat: settings.Message_TimeFormat as string | undefined,
    useRealName: Boolean(settings.UI_Use_Real_Name),
    isReadReceiptEnabled: Boolean(settings.Message_Read_Receipt_Enabled),
    canTranslate: canAutoTranslate(settings, permissions, getUserRoles(login.user, share.user)),
  };
};

/**
 * Gives undefined for a message that neither belongs to a thread nor heads one. A reply "m2" in
 * thread "m1" gives tmid "m1" and jumpToMessageId "m2", so the thread opens at that reply.
 */
async function findThread(rid: string, message: RowMessage): Promise<RoomParams | undefined> {
  const tmid = 'tmid' in message ? message.tmid : undefined;
  // With tlm set, the message heads a thread: its own id becomes the tmid, and there is no reply
  // to jump to.
  if (!tmid) return message.tlm ? { tmid: message.id, name: makeThreadName(message as never) } : undefined;
  const context = getContext();
  const told = 'tmsg' in message ? toldTitle(message) : undefined;
  // Stands before the name is chosen, so an unreadable message gets the fixed label without a
  // lookup.
  if (isUnreadable(message)) {
    return { tmid, name: i18n.t('Encrypted_message'), jumpToMessageId: message.id };
  }
  // A told title spares the lookup. Without a context the thread still opens, only without a name.
  const name = told || (context && (await getThreadName(context, rid, tmid, message.id)));
  return { tmid, name, jumpToMessageId: message.id };
}

/** All that the rows ask of a room's screen. It changes only with what the rows draw. */
export function useMessageHost(options: Options): MessageHost {
  const { room, params } = options;
  const { theme } = useTheme();
  const dispatch = useAppDispatch();
  const settings = useAppSelector(selectSettings, shallowEqual);
  const latestRef = useLatest(options);

  // A clip is heard as long as the room that it was played in is open.
  useEffect(() => voicePlayer.unload, []);

  const openThread = useOnePress(async (message: RowMessage) => {
    const thread = await findThread(room.rid, message);
    if (!thread) return;
    const { roomUserId } = params;
    // Read after the wait, so this is the push of the newest render by then. The thread's fields
    // are spread last and win over those before them.
    latestRef.current.push({ rid: room.rid, room: params.room, roomUserId, t: 'thread', ...thread });
  });
  const openDiscussion = useOnePress(({ drid, msg }: RowMessage) => {
    // The discussion is opened as a room of its own, by drid, and the present room goes along as
    // prid.
    latestRef.current.push({ rid: drid ?? undefined, prid: room.rid, name: msg ?? undefined, t: 'p' });
  });

  // Each callback is wrapped and read from the ref at the press. Taken from the ref here, it would
  // stay the one of the render that built this object.
  const acts = useMemo<Partial<MessageHost>>(
    () => ({
      onLongPress: (message) => latestRef.current.onLongPress(message),
      onErrorPress: (message) => latestRef.current.onErrorPress(message),
      onThreadPress: openThread,
      onDiscussionPress: openDiscussion,
      onReactionPress: (emoji, messageId) => latestRef.current.onReactionPress(emoji, messageId),
      onReactionLongPress: (message) => latestRef.current.onReactionLongPress(message),
      reactionInit: (message) => latestRef.current.reactionInit(message),
      jumpToMessage: (link) => {
        const messageId = findMessageId(link);
        if (messageId) latestRef.current.jumpToMessage(messageId);
      },
      showAttachment: (attachment) => NavigationService.navigate('AttachmentView', { attachment }),
      navToRoomInfo: openRoomInfo,
      onEncryptedPress() {
        logEvent(events.ROOM_ENCRYPTED_PRESS);
        NavigationService.navigate('E2EHowItWorksView');
      },
      callJitsi: () => joinCall(latestRef.current.room),
      blockAction: async (action) => {
        // Without a context the press does nothing. Container and rid follow the spread, so they
        // win over any that the action carries.
        const context = getContext();
        const container = { type: 'message', id: action.mid } as const;
        if (context)
          await triggerBlockAction(context, { ...action, container, rid: latestRef.current.room.rid });
      },
      toggleFollowThread: (isFollowing, tmid) => void toggleFollowThread(isFollowing, tmid),
      replyBroadcast: (message) => {
        const { rid, t, name, uids, usernames } = latestRef.current.room;
        dispatch(replyBroadcast(message as unknown as BroadcastMessage, { rid, t, name, uids, usernames }));
      },
    }),
    [latestRef, dispatch, openThread, openDiscussion],
  );

  const { archived, broadcast, ignored, tunread, tunreadUser, tunreadGroup } = room;
  // A language may still be stored while translation is off, so the switch decides. The host below
  // also asks for canTranslate: with "de" switched on but no such right, the rows get undefined.
  const translationLanguage = room.autoTranslate ? room.autoTranslateLanguage : undefined;
  const isThreadRoom = Boolean(params.tmid);

  // Depends on single fields and not on the room, so a record changed in place is noticed, and a
  // new object with equal fields changes nothing.
  return useMemo(() => {
    const { id, username, token, name, canTranslate, ...shared } = settings;
    const subscription = { tunread, tunreadUser, tunreadGroup };
    return {
      ...acts,
      ...shared,
      user: { id, username, token, name },
      archived,
      broadcast: Boolean(broadcast),
      isThreadRoom,
      translationLanguage: canTranslate ? translationLanguage : undefined,
      ignored,
      findThreadBadgeColor: (messageId) => getBadgeColor({ subscription, messageId, theme }),
    };
  }, [
    acts,
    settings,
    archived,
    broadcast,
    isThreadRoom,
    translationLanguage,
    ignored,
    tunread,
    tunreadUser,
    tunreadGroup,
    theme,
  ]);
}
