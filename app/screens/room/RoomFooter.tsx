import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { SubscriptionRecord } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { isBlocked, type RoomType } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { refusalId } from '@/platform/refusal';
import { useAppSelector } from '@/store';
import type { ServerContext } from '@/sync/context';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { sharedStyles } from '@/ui/sharedStyles';

import { JoinCode, type JoinCodeHandle } from './JoinCode';

type Props = {
  context: ServerContext;
  room: Partial<SubscriptionRecord> & { rid: string };
  type: RoomType;
  /** The user looks into a room without being a member. */
  isPreview: boolean;
  isReadOnly: boolean;
  /** By which an agent takes a visitor's conversation. */
  inquiryId?: string;
  onJoin: () => void;
  /** The composer, for those who may write. */
  children: ReactNode;
};

export function RoomFooter({ isPreview, isReadOnly, children, ...entry }: Props) {
  const { room } = entry;
  if (isPreview) return <JoinStrip {...entry} />;
  if (isReadOnly) return <Strip text="This_room_is_read_only" />;
  if (isBlocked(room)) return <Strip text="This_room_is_blocked" />;
  return children;
}

type StripProps = { text: TextKey; testID?: string; children?: ReactNode };

function Strip({ text, testID, children }: StripProps) {
  const { messageboxBackground, borderColor, infoText, auxiliaryText } = useColors();
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      style={[
        styles.strip,
        { backgroundColor: messageboxBackground, borderColor, paddingBottom: 16 + bottom },
      ]}
      testID={testID}
    >
      <Text style={[sharedStyles.textRegular, styles.text, { color: children ? infoText : auxiliaryText }]}>
        {i18n.t(text)}
      </Text>
      {children}
    </View>
  );
}

type JoinProps = Pick<Props, 'context' | 'room' | 'type' | 'inquiryId' | 'onJoin'>;

function JoinStrip({ context, room, type, inquiryId, onJoin }: JoinProps) {
  const { rid, joinCodeRequired } = room;
  const joinCode = useRef<JoinCodeHandle>(null);
  const [isJoining, setJoining] = useState(false);
  // While the agent is available, the queue says who still waits.
  const isGone = useAppSelector(
    ({ inquiry: { enabled, queued } }) =>
      type === 'l' && enabled && !queued.some(({ _id }) => _id === inquiryId),
  );
  if (isGone && !isJoining) return <Strip text="Conversation_gone" testID="room-view-gone" />;

  const join = async () => {
    logEvent(events.ROOM_JOIN);
    if (joinCodeRequired) return joinCode.current?.show();
    setJoining(true);
    try {
      if (type === 'l') await context.client.takeInquiry(inquiryId ?? '');
      else await context.client.joinRoom(rid, null, type);
      onJoin();
    } catch (error) {
      // One has been set since the room was described.
      if (refusalId(error) === 'error-code-invalid') joinCode.current?.show();
      else showFailure(error);
    }
    setJoining(false);
  };

  return (
    <Strip text="You_are_in_preview_mode" testID="room-view-join">
      <Button
        title={i18n.t(type === 'l' ? 'Take_it' : 'Join')}
        type="primary"
        fontSize={14}
        loading={isJoining}
        onPress={() => void join()}
        style={styles.button}
        testID="room-view-join-button"
      />
      <JoinCode ref={joinCode} rid={rid} t={type} onJoin={onJoin} />
    </Strip>
  );
}

const styles = StyleSheet.create({
  strip: { alignItems: 'center', gap: 12, paddingTop: 16, paddingHorizontal: 16, borderTopWidth: 1 },
  text: { fontSize: 16, textAlign: 'center' },
  button: { minWidth: 107, minHeight: 44, marginBottom: 0 },
});
