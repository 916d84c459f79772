/*
 * Draws the upper card for a person or a conversation: the avatar with an optional presence mark,
 * a title, labelled lines and the button that opens the conversation. It keeps no state and loads
 * nothing; the parent passes the texts and the progress, and gets the press back through
 * onMessage.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Avatar } from '@/screens/shared/Avatar';
import { PresenceMark } from '@/screens/shared/PresenceMark';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';

/**
 * Used for the picture and for the box around it, so both keep the same size.
 */
const AVATAR_SIZE = 100;

type Props = {
  /**
   * Spread into Avatar as it is, so a field added here reaches that component as a prop.
   */
  avatar: { text?: string; type: string; rid?: string };
  /** Whose presence shows. */
  userId?: string;
  title?: string;
  /** A label with what stands after it. */
  lines: [label: string, value?: string | null][];
  /** Opens the conversation; nothing while it isn't known. */
  onMessage?: () => void;
  /**
   * Only shows progress on the button; what disables it here is a missing onMessage.
   */
  isOpening: boolean;
};

/** Who or what a conversation is, and the way into it. */
export function InfoCard({ avatar, userId, title, lines, onMessage, isOpening }: Props) {
  const colors = useColors();
  // Labels serve as keys, so they must differ within one card. A line without a value still shows
  // its label: ['群号：', undefined] gives just '群号：'.
  return (
    <View style={[styles.card, { backgroundColor: colors.backgroundColor }]}>
      <View style={styles.row}>
        <View style={styles.avatar}>
          <Avatar {...avatar} size={AVATAR_SIZE} />
          {userId ? (
            <PresenceMark id={userId} size={20} backgroundColor={colors.auxiliaryBackground} />
          ) : null}
        </View>
        <View style={styles.texts}>
          <Text
            selectable
            style={[sharedStyles.textMedium, styles.title, { color: colors.tintColor }]}
            testID="room-info-view-name"
          >
            {title}
          </Text>
          {lines.map(([label, value]) => (
            <Text
              key={label}
              selectable
              style={[sharedStyles.textRegular, styles.line, { color: colors.bodyText }]}
            >
              {`${label}${value ?? ''}`}
            </Text>
          ))}
        </View>
      </View>
      <Button
        title={
          <>
            <CustomIcon name="message" size={15} color="#ffffff" />
            {' 发消息'}
          </>
        }
        color="#ffffff"
        backgroundColor={colors.tintColor}
        onPress={onMessage}
        disabled={!onMessage}
        loading={isOpening}
        style={styles.button}
        testID="room-info-view-message"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: 4, padding: 15, gap: 15 },
  row: { flexDirection: 'row', gap: 15 },
  avatar: { width: AVATAR_SIZE, height: AVATAR_SIZE },
  texts: { flex: 1, gap: 4 },
  title: { fontSize: 18, lineHeight: 24, marginBottom: 16 },
  line: { fontSize: 12, lineHeight: 18 },
  button: { width: 250, maxWidth: '100%', minHeight: 50, alignSelf: 'center', marginBottom: 0 },
});
