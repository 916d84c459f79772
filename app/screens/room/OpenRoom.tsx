/*
 * Joins the parts of a room's screen: banner, message list, upload progress, footer with composer,
 * and the pickers above them. useRoom and useRoomHistory supply the room and its first messages,
 * and the other hooks turn presses into replies, reactions and jumps. The list's ref is shared by
 * jumping, room commands, uploads and sending, which all move the list through it. With a tmid the
 * same screen shows a thread, and sending, replying and loading follow that.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ServerRoom } from '@/client/operations/types';
import { saveBatch } from '@/database';
import { events, logEvent } from '@/lib/log';
import { pushPositiveEvent } from '@/lib/review';
import { useIsGone } from '@/screens/desk/useIsGone';
import type { RowMessage } from '@/screens/message/MessageContext';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import type { ServerContext } from '@/sync/context';
import { loadMessagesForRoom, loadNextMessages, sendMessage } from '@/sync/messages';
import type { RoomParams } from '@/sync/rooms/goRoom';
import { LoadingModal } from '@/ui/LoadingModal';

import { AnnouncementBanner } from './AnnouncementBanner';
import { MessageBox, type MessageBoxProps } from './composer/MessageBox';
import { useReply } from './composer/useReply';
import { explainRefusedReply } from './explainRefusedReply';
import { useReadOnly } from './isReadOnly';
import { isNewerMarker } from './list/entries';
import { findHiddenTypes } from './list/hiddenTypes';
import { RoomMessageList, type RoomMessageListHandle } from './list/RoomMessageList';
import { useMessageActions, useMessageErrorActions } from './messageActions';
import { ReactionPicker } from './reactions/ReactionPicker';
import { ReactionsModal } from './reactions/ReactionsModal';
import { useReactions } from './reactions/useReactions';
import { RoomFooter } from './RoomFooter';
import { UnencryptedNotice } from './UnencryptedNotice';
import { UploadProgress } from './uploads/UploadProgress';
import { useJump } from './useJump';
import { useMessageHost } from './useMessageHost';
import { useRoom } from './useRoom';
import { useRoomCommands } from './useRoomCommands';
import { useRoomHistory } from './useRoomHistory';
import { useRoomRemoval } from './useRoomRemoval';

type Props = {
  context: ServerContext;
  params: RoomParams & { rid: string };
  /** Opens another room or thread above this one. */
  push: (params: RoomParams) => void;
  /** Takes in what the server says of a room that is not the user's, for the header too. */
  describe: (room: ServerRoom) => void;
};

/** A room or thread, from its announcement down to its composer. */
export function OpenRoom({ context, params, push, describe }: Props) {
  const { rid, tmid } = params;
  const list = useRef<RoomMessageListHandle>(null);
  // stored is the database record and may be missing, while room can be read in any case. What has
  // to be written, such as the closed banner, needs stored.
  const { stored, room, type, isMember, onJoin } = useRoom(context, params, describe);
  // The rest goes to the list as it is, so a field added to the hook's result becomes a prop of
  // the list.
  const { unreadSince, forgetUnread, ...firstLoad } = useRoomHistory(context, { rid, t: type, tmid }, stored);
  const isReadOnly = useReadOnly(room);
  // Type 'l' without membership is an agent looking at a visitor. Only then is useIsGone given a
  // rid to watch.
  const isBeforeVisitor = type === 'l' && !isMember;
  const isGone = useIsGone(isBeforeVisitor ? rid : undefined);
  const hiddenBySetting = useAppSelector((state) => state.settings.Hide_System_Messages);
  const withReplies = useAppSelector((state) => Boolean(getUserSelector(state).showMessageInMainThread));
  // A message handed over in params starts the screen with a reply to it, without a mention.
  const [replying, setReplying] = useReply(
    context,
    params,
    params.message
      ? { message: params.message as RowMessage, room: params.messageRoom, withMention: false }
      : undefined,
  );

  // What is written in a thread is its answer anyway. Only a quote tells which of its messages is meant.
  const replyInit = (message: RowMessage, inThread: boolean) =>
    setReplying({ message, withMention: inThread && (!tmid || message.id === tmid), isNew: true });
  // One close serves both the reaction picker and the list of reactions. The remaining handlers go
  // to the long-press menu and to the message host alike.
  const { reactingTo, listed, close, ...reactions } = useReactions(context);
  // isSearching drives both the list and the loading modal, and leaving the modal calls endWait to
  // give up the search.
  const { jumpToMessage, isSearching, endWait } = useJump({ context, params, list, push, isBeforeVisitor });
  const host = useMessageHost({
    room,
    params,
    push,
    jumpToMessage,
    onLongPress: useMessageActions({
      room,
      tmid,
      isReadOnly,
      isPreview: !isMember,
      replyInit,
      ...reactions,
    }),
    onErrorPress: useMessageErrorActions(tmid),
    ...reactions,
  });
  useRoomRemoval(rid, room);
  // A reply begun by a command counts as one outside a thread, so it carries no mention.
  useRoomCommands(list, room, (message) => replyInit(message, false));

  const hiddenTypes = findHiddenTypes(room.sysMes, hiddenBySetting);
  // The steps before the request run at once: the unread mark goes, a pending jump ends and the
  // list moves to its newest end. Only then is the message sent.
  const send: MessageBoxProps['onSubmit'] = async ({ text, ...answer }) => {
    logEvent(events.ROOM_SEND_MESSAGE);
    forgetUnread();
    // A message that is found only now would take them away from their own.
    endWait();
    // An answer sent from the room into a thread doesn't move the room's list. With no tmid here
    // and answer.tmid 'a' it stays put; with neither, or inside a thread, it goes to the newest.
    if (tmid || !answer.tmid) list.current?.showNewest();
    // The order matters: the tmid after the spread replaces the answer's, so in thread 't1'
    // everything goes to 't1', whatever the answer names. endsDraft is true only when sending from
    // the room itself.
    const message = { rid, msg: text, ...answer, tmid: tmid ?? answer.tmid, endsDraft: !tmid };
    // Set only if sendMessage calls back with rows and the list is mounted, hence the optional
    // call at the end.
    let withdraw: (() => void) | undefined;
    try {
      // The callback gets the rows while the sending still runs, so the list can show them before
      // the promise settles.
      const isSent = await sendMessage(context, message, (rows) => {
        withdraw = list.current?.showNow(rows);
      });
      // A false result is not an exception. For a message in a thread it leads to an explanation,
      // which isn't awaited, so the shown rows are withdrawn without waiting for it.
      if (isSent) pushPositiveEvent();
      else if (message.tmid) void explainRefusedReply(context, message.tmid);
    } finally {
      // Runs after success, refusal and exception alike. Without it the rows given to showNow
      // would stay after the sending is over.
      withdraw?.();
    }
  };

  return (
    <>
      <AnnouncementBanner
        text={room.announcement}
        isClosed={room.bannerClosed}
        onClose={() => {
          // It stays where this can't be stored.
          if (!stored) return;
          // Prepared inside the batch's callback, because WatermelonDB wants a prepared update to
          // be saved in the same go.
          const close = () => stored.prepareUpdate((row) => void (row.bannerClosed = true));
          saveBatch(context.database, () => [close()]).catch(() => {});
        }}
      />
      <View style={styles.messages}>
        <RoomMessageList
          ref={list}
          context={context}
          shown={{ rid, tmid, hiddenTypes, withReplies }}
          host={host}
          {...firstLoad}
          // That nothing of it can be read any more is no failure then, and the footer tells why.
          {...(isGone && { isLoading: false, failure: undefined })}
          isSearching={isSearching}
          unreadSince={unreadSince}
          loadMore={(marker) =>
            isNewerMarker(marker)
              ? loadNextMessages(context, { rid, loaderItem: marker })
              : loadMessagesForRoom(context, { rid, t: type, loaderItem: marker })
          }
        />
        <UploadProgress context={context} rid={rid} tmid={tmid} onBegin={() => list.current?.showNewest()} />
      </View>
      <RoomFooter
        context={context}
        room={room}
        type={type}
        isPreview={!isMember}
        isReadOnly={isReadOnly}
        isGone={isGone}
        onJoin={onJoin}
      >
        <UnencryptedNotice context={context} room={room} />
        <MessageBox
          context={context}
          rid={rid}
          tmid={tmid}
          room={room}
          replying={replying}
          onReplyChange={setReplying}
          onSubmit={send}
        />
      </RoomFooter>
      {reactingTo ? (
        <ReactionPicker message={reactingTo} onEmojiSelected={reactions.onReactionPress} onClose={close} />
      ) : null}
      {listed ? <ReactionsModal message={listed} onClose={close} /> : null}
      <LoadingModal visible={isSearching} onLeave={endWait} />
    </>
  );
}

const styles = StyleSheet.create({ messages: { flex: 1 } });
