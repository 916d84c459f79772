/*
 * Draws a room's card from its avatar, title and up to two lines of text, and calls `onPress` when
 * touched. A conversation of two shows the username and the status, other rooms a glyph and their
 * topic. A group conversation can't be pressed and has no chevron.
 */
import { StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { getRoomAvatar, isGroupChat } from '@/lib/rooms';
import { plainPreview } from '@/screens/message/plainPreview';
import { Avatar } from '@/screens/shared/Avatar';
import { PresenceMark } from '@/screens/shared/PresenceMark';
import { RoomTypeGlyph } from '@/screens/shared/RoomTypeGlyph';
import { useColors } from '@/theme';
import { useDimensions } from '@/theme/dimensions';
import * as List from '@/ui/List';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import type { KnownRoom } from '../types';

type Props = {
  room: KnownRoom;
  title: string;
  /** The other one of a conversation of two. */
  memberId?: string;
  statusText?: string;
  onPress: () => void;
};

/** Who or what the room is; leads to all there is to know about it. */
export function RoomCard({ room, title, memberId, statusText, onPress }: Props) {
  const colors = useColors();
  // Card and avatar grow with the text, which a fixed height would cut: at a scale of 1.5 the card
  // is 108 high and the avatar 75.
  const { fontScale } = useDimensions();
  const isDirect = room.t === 'd';
  const isGroup = isGroupChat(room);
  const about = isDirect ? !isGroup && room.name && `@${room.name}` : room.topic && plainPreview(room.topic);
  const lines = [about, isDirect && statusText && plainPreview(statusText)].filter(Boolean);

  // A room with `prid` gets the discussion glyph whatever its type.
  return (
    <Touchable
      onPress={onPress}
      disabled={isGroup}
      accessibilityLabel={i18n.t('Room_Info')}
      style={[styles.card, { height: 72 * fontScale, backgroundColor: colors.backgroundColor }]}
      pressedStyle={{ backgroundColor: colors.bannerBackground }}
      testID="room-actions-info"
    >
      <Avatar text={getRoomAvatar(room)} type={room.t} rid={room.rid} size={50 * fontScale}>
        {memberId ? <PresenceMark id={memberId} size={16} backgroundColor={colors.backgroundColor} /> : null}
      </Avatar>
      <View style={styles.texts}>
        <View style={styles.titleLine}>
          {isDirect ? null : (
            <RoomTypeGlyph type={room.prid ? 'discussion' : room.t} teamMain={room.teamMain} />
          )}
          <Text
            numberOfLines={1}
            style={[sharedStyles.textMedium, styles.title, { color: colors.titleText }]}
            testID="room-actions-title"
          >
            {title}
          </Text>
        </View>
        {lines.map((line) => (
          <Text
            key={String(line)}
            numberOfLines={1}
            style={[sharedStyles.textRegular, styles.line, { color: colors.auxiliaryText }]}
          >
            {line}
          </Text>
        ))}
      </View>
      {isGroup ? null : <List.Icon name="chevron-right" />}
    </Touchable>
  );
}

/**
 * `flexShrink` lets a long title give way within its row and be cut to one line; by default React
 * Native doesn't shrink it.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: List.PADDING_HORIZONTAL, gap: 12 },
  texts: { flex: 1, justifyContent: 'center', gap: 2 },
  titleLine: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1, fontSize: 16 },
  line: { fontSize: 13 },
});
