/*
 * Shows a room's or thread's title and, if there is anything to say, a second line below it.
 * findHeaderLine picks that line from the topic, thread, presence, connection and typing users;
 * the component then only draws the kind it gets. In a thread the glyph moves from the title to
 * the line that names the parent room. Text sizes shrink on a phone lying on its side, where two
 * lines have little height.
 */
import { StyleSheet, Text, View } from 'react-native';
import { shallowEqual } from 'react-redux';

import i18n from '@/i18n';
import { device } from '@/platform/device';
import { plainPreview } from '@/screens/message/plainPreview';
import { RoomTypeGlyph } from '@/screens/shared/RoomTypeGlyph';
import { useOfflineText } from '@/screens/shared/useOfflineText';
import { type RootState, useAppSelector } from '@/store';
import { isOnline } from '@/store/selectors';
import { useColors } from '@/theme';
import { useOrientation } from '@/theme/dimensions';
import { BUTTON_HIT_SLOP } from '@/ui/HeaderButton';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

import { findHeaderLine, type HeaderLine, joinNames } from './headerLine';

/** A phone lying on its side has a lower header. */
const LOW_HEADER_SCALE = 0.8;
/**
 * Sizes both the parent's name and the glyph beside it, so the two match.
 */
const PARENT_TEXT = 14;

export type RoomHeaderProps = {
  title: string;
  /** The topic. */
  subtitle?: string | null;
  type?: string;
  /** Set on a discussion. */
  prid?: string | null;
  /** Set on a thread. */
  tmid?: string;
  teamMain?: boolean | null;
  /** Of the room that a thread belongs to. */
  parentTitle?: string;
  /** The other one in a conversation between two. */
  roomUserId?: string;
  /**
   * Stands in for a presence record in conversations of type 'l', so its status reaches the glyph
   * the same way.
   */
  visitor?: { status?: string };
  isGroupChat?: boolean;
  onPress?: () => void;
  testID?: string;
};

/** With more, the two lines would leave the header. */
const LARGEST_TEXT = 1.3;

/**
 * Makes a new object on each call, so it has to be used with shallowEqual, or each change in the
 * store would redraw the header. A login still running on an open connection counts as connecting
 * too.
 */
const selectConnection = (state: RootState) => ({
  isConnecting:
    state.meteor.connecting || state.server.loading || (state.meteor.connected && state.login.isFetching),
  isConnected: isOnline(state),
});

function usePresence({ type, tmid, roomUserId, visitor }: RoomHeaderProps) {
  return useAppSelector(({ meteor, activeUsers }) => {
    // Without a connection the last known presence may be out of date, so none is shown.
    if (!meteor.connected) return undefined;
    // In a thread the type isn't asked for: a roomUserId is enough there.
    const isPerson = roomUserId && (type === 'd' || tmid);
    // A person without an entry in activeUsers gives undefined, unless the type is 'l', where the
    // visitor is used.
    return (isPerson && activeUsers[roomUserId]) || (type === 'l' ? visitor : undefined);
  }, shallowEqual);
}

/** What room this is, and below it who is typing or whatever else there is to know about it. */
export function RoomHeader(props: RoomHeaderProps) {
  const { title, subtitle, type, prid, tmid, teamMain, parentTitle, isGroupChat, onPress, testID } = props;
  const { headerTitleColor, controlText } = useColors();
  const { isLandscape } = useOrientation();
  const presence = usePresence(props);
  const connection = useAppSelector(selectConnection, shallowEqual);
  const usersTyping = useAppSelector((state) => state.usersTyping);
  // May be empty, and then the title stands alone at full size.
  const line = findHeaderLine({ type, topic: subtitle, tmid, presence, ...connection, usersTyping });

  // Only a phone in landscape with a second line, outside a thread, gets the smaller scale: the
  // title goes from 16 to 12.8 and the line from 12 to 9.6. A thread keeps 16 and 14.
  const scale = isLandscape && !device.isTablet && !tmid && line ? LOW_HEADER_SCALE : 1;
  // Built once and placed in one of two rows: beside the title in a room, beside the parent's name
  // in a thread. A discussion's glyph wins over that of its room type.
  const glyph = (
    <RoomTypeGlyph
      type={prid ? 'discussion' : type}
      isGroupChat={isGroupChat}
      status={presence?.status}
      teamMain={teamMain}
      size={tmid ? PARENT_TEXT : 16 * scale}
    />
  );
  return (
    <Touchable
      accessibilityRole={onPress ? 'button' : 'header'}
      accessibilityLabel={title}
      disabled={!onPress || Boolean(tmid)}
      onPress={onPress}
      hitSlop={BUTTON_HIT_SLOP}
      style={styles.area}
      testID="room-header"
    >
      <View style={styles.row}>
        {tmid ? null : glyph}
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={LARGEST_TEXT}
          style={[sharedStyles.textSemibold, styles.text, { fontSize: 16 * scale, color: headerTitleColor }]}
          testID={testID}
        >
          {tmid || prid ? plainPreview(title) : title}
        </Text>
      </View>
      {line ? (
        <View style={styles.row}>
          {line.kind === 'parent' ? glyph : null}
          <Text
            numberOfLines={1}
            maxFontSizeMultiplier={LARGEST_TEXT}
            style={[
              sharedStyles.textRegular,
              styles.text,
              { fontSize: tmid ? PARENT_TEXT : 12 * scale, color: controlText },
            ]}
            testID="room-header-subtitle"
          >
            {line.kind === 'parent' ? parentTitle : <LineText line={line} />}
          </Text>
        </View>
      ) : null}
    </Touchable>
  );
}

/**
 * The parent line is left out of the type because RoomHeader draws it itself, with the glyph.
 */
function LineText({ line }: { line: Exclude<HeaderLine, { kind: 'parent' }> }) {
  const offlineText = useOfflineText();
  if (line.kind === 'connecting') return i18n.t('Connecting');
  if (line.kind === 'offline') return offlineText;
  if (line.kind === 'text') return plainPreview(line.text);
  // After the three returns only the typing kind is left, so TypeScript knows that users is there.
  // One name takes the singular text, two or more the plural.
  const { users } = line;
  return (
    <>
      <Text style={sharedStyles.textSemibold}>{joinNames(users, i18n.t('and'))}</Text>
      {` ${i18n.t(users.length > 1 ? 'are_typing' : 'is_typing')}...`}
    </>
  );
}

/**
 * flexShrink lets a long title give way and end in an ellipsis, rather than run past the row
 * beside its glyph.
 */
const styles = StyleSheet.create({
  area: { flex: 1, justifyContent: 'center', gap: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1 },
});
