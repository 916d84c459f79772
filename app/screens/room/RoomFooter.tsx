/*
 * Chooses what stands at the foot of a room: a strip with a way in, a strip with a reason, or the
 * composer. Membership is checked before read-only, and read-only before blocked, so someone
 * looking in gets the button even in a read-only room. Both ways in end in onJoin, called only
 * after the server has let the user in.
 */
import { type ReactNode, useRef, useState } from 'react';

import type { SubscriptionRecord } from '@/database';
import { events, logEvent } from '@/lib/log';
import { isBlocked, type RoomType } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { refusalId } from '@/platform/refusal';
import { takeVisitor } from '@/screens/desk/takeVisitor';
import type { ServerContext } from '@/sync/context';

import { EntryButton, FooterStrip } from './FooterStrip';
import { JoinCode, type JoinCodeHandle } from './JoinCode';

type Entry = {
  context: ServerContext;
  room: Partial<SubscriptionRecord> & { rid: string };
  type: RoomType;
  onJoin: () => void;
};

type Props = Entry & {
  /** The user looks into a room without being a member. */
  isPreview: boolean;
  isReadOnly: boolean;
  /** The visitor whom an agent looks at waits no more. */
  isGone: boolean;
  /** The composer, for those who may write. */
  children: ReactNode;
};

export function RoomFooter({ isPreview, isReadOnly, isGone, children, ...entry }: Props) {
  const { room, type } = entry;
  // Visitors' conversations are taken, other rooms are joined. Only the first can be gone, so only
  // it is told.
  if (isPreview) return type === 'l' ? <TakeStrip {...entry} isGone={isGone} /> : <JoinStrip {...entry} />;
  if (isReadOnly) return <FooterStrip text="This_room_is_read_only" />;
  if (isBlocked(room)) return <FooterStrip text="This_room_is_blocked" />;
  return children;
}

/** For an agent who looks at a visitor's conversation. */
function TakeStrip({ context, room: { rid }, isGone, onJoin }: Entry & Pick<Props, 'isGone'>) {
  const [isTaking, setTaking] = useState(false);
  // While a take is running the strip stays as it is, even if isGone turns true, so the button
  // doesn't vanish before the answer is in.
  if (isGone && !isTaking) return <FooterStrip text="Conversation_gone" testID="room-view-gone" />;

  const take = async () => {
    logEvent(events.ROOM_JOIN);
    setTaking(true);
    try {
      // A falsy result means that the visitor was not taken, so the room stays in preview without
      // a failure being shown.
      if (await takeVisitor(context, rid)) onJoin();
    } catch (error) {
      showFailure(error);
    }
    setTaking(false);
  };

  return (
    <FooterStrip text="You_are_in_preview_mode" testID="room-view-join">
      <EntryButton title="Take_it" isEntering={isTaking} onPress={() => void take()} />
    </FooterStrip>
  );
}

function JoinStrip({ context, room, type, onJoin }: Entry) {
  const { rid, joinCodeRequired } = room;
  const joinCode = useRef<JoinCodeHandle>(null);
  // Covers only the request without a code. The dialog tracks its own.
  const [isJoining, setJoining] = useState(false);

  const join = async () => {
    logEvent(events.ROOM_JOIN);
    // Returns before the button starts loading, as nothing is sent until the dialog is submitted.
    if (joinCodeRequired) return joinCode.current?.show();
    setJoining(true);
    try {
      // The null stands for no code. A room that turns out to want one refuses, and the catch then
      // opens the dialog instead of showing a failure.
      await context.client.joinRoom(rid, null, type);
      onJoin();
    } catch (error) {
      // One has been set since the room was described.
      if (refusalId(error) === 'error-code-invalid') joinCode.current?.show();
      else showFailure(error);
    }
    setJoining(false);
  };

  return (
    <FooterStrip text="You_are_in_preview_mode" testID="room-view-join">
      <EntryButton title="Join" isEntering={isJoining} onPress={() => void join()} />
      <JoinCode ref={joinCode} rid={rid} t={type} onJoin={onJoin} />
    </FooterStrip>
  );
}
