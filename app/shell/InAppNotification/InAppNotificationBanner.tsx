/*
 * Draws one notification as a row with an avatar, a name, one line of preview and a close button.
 * It holds two nested press targets: the content opens the message's room, while a press elsewhere
 * on the banner, or on the close button, just calls `onClose`. It keeps no state of its own, so
 * removing the banner is up to the parent, and `disabled` switches off the banner and both inner
 * buttons together.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import i18n from '@/i18n';
import type { InAppNotification } from '@/lib/appEvents';
import { NavigationService } from '@/navigation/NavigationService';
import { plainPreview } from '@/screens/message/plainPreview';
import { ROW_HEIGHT } from '@/screens/rooms-list/RoomsListItem';
import { Avatar } from '@/screens/shared/Avatar';
import { useAppSelector } from '@/store';
import { leaveCall } from '@/sync/calls/leaveCall';
import { goRoom } from '@/sync/rooms/goRoom';
import { useColors } from '@/theme';
import { useOrientation } from '@/theme/dimensions';
import { CustomIcon } from '@/ui/CustomIcon';
import { sharedStyles } from '@/ui/sharedStyles';
import { Touchable } from '@/ui/Touchable';

type Props = { notification: InAppNotification; onClose(): void; disabled: boolean };

/**
 * As wide as the banner's `paddingStart`, so a press in that strip before the avatar still opens
 * the room instead of falling through to the outer Pressable, which would close the banner.
 */
const HIT_SLOP = 12;

export function InAppNotificationBanner({ notification, onClose, disabled }: Props) {
  const { title, text, avatar, payload } = notification;
  const { _id, rid, type, prid, sender } = payload;
  const colors = useColors();
  const { top } = useSafeAreaInsets();
  const { isLandscape } = useOrientation();
  const isMasterDetail = useAppSelector((state) => state.app.isMasterDetail);

  // In a direct chat (`d`) the other person's username stands in for a name. With `||` an empty
  // title falls through as well: type `d`, title '' and username 'ann' give 'ann'. Without a
  // sender the result may be undefined.
  const fallback = type === 'd' ? sender?.username : payload.name;
  const name = title || fallback;

  const open = async () => {
    // Closing comes before the await, so the banner is dismissed at once even if leaving the call
    // takes time or is refused. On refusal nothing is navigated, and the notification is gone all
    // the same.
    onClose();
    // It may have come before the call that now lies behind it.
    if (!(await leaveCall({ rid }))) return;
    NavigationService.navigate('RoomsListView');
    void goRoom({ item: { rid, name, t: type, prid }, jumpToMessageId: _id });
  };

  return (
    <Pressable
      onPress={onClose}
      disabled={disabled}
      tabIndex={-1}
      aria-live="polite"
      testID="in-app-notification"
      style={[
        styles.banner,
        { marginTop: top, backgroundColor: colors.focusedBackground, borderColor: colors.separatorColor },
        (isMasterDetail || isLandscape) && styles.half,
      ]}
    >
      <Touchable
        onPress={() => void open()}
        disabled={disabled}
        hitSlop={HIT_SLOP}
        style={styles.content}
        testID="in-app-notification-open"
      >
        <Avatar text={avatar || fallback} type={type} rid={rid} size={48} />
        <View style={styles.texts}>
          <Text numberOfLines={1} style={[sharedStyles.textMedium, styles.name, { color: colors.titleText }]}>
            {name}
          </Text>
          <Text
            numberOfLines={1}
            style={[sharedStyles.textRegular, styles.text, { color: colors.auxiliaryText }]}
          >
            {plainPreview(text)}
          </Text>
        </View>
      </Touchable>
      <Touchable
        onPress={onClose}
        disabled={disabled}
        accessibilityLabel={i18n.t('Close')}
        style={styles.close}
        testID="in-app-notification-close"
      >
        <CustomIcon name="close" size={20} color={colors.titleText} />
      </Touchable>
    </Pressable>
  );
}

/**
 * The two text lines take 22 + 20 = 42, which stays within the 48 of the avatar. `texts` and
 * `content` flex so that long text is cut rather than pushing out the 44 wide close button.
 */
const styles = StyleSheet.create({
  banner: {
    height: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    paddingStart: 12,
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: 4,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.2)',
  },
  half: { width: '50%', alignSelf: 'center' },
  content: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  texts: { flex: 1, marginStart: 10 },
  name: { fontSize: 16, lineHeight: 22 },
  text: { fontSize: 14, lineHeight: 20 },
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
