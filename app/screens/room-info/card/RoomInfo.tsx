/*
 * Draws the card of one room from the best source at hand: the stored room first, then the
 * server's answer, then the values that came with the route. The server is asked once the store
 * has been read and holds nothing for the rid. The route's values are enough for the heading, but
 * the texts and the way to message the room wait for a stored or answered one. Until then the
 * space below the heading shows a notice if access is refused, or else the state of loading with
 * its retry.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import i18n, { speaksChinese } from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useColors } from '@/theme';
import { Notice } from '@/ui/Notice';

import { usePermissions, useStoredRoom } from '../storedRoom';
import type { KnownRoom } from '../types';
import { InfoCard } from './InfoCard';
import { InfoItem } from './InfoItem';
import { isClosed, NO_ACCESS } from './noAccess';
import { useEditButton } from './useEditButton';
import { openAbove, useOpening } from './useOpening';

/** The card of a channel, a group or a team. */
export function RoomInfo({ navigation, route }: ScreenProps<'RoomInfoView'>) {
  const { rid, room: given } = route.params;
  const { room: stored, isRead } = useStoredRoom(rid);
  const asked = useAnswer(isRead && !stored ? rid : undefined, ({ client }) => client.getRoomInfo(rid));
  const { isOpening, openRoom } = useOpening(navigation, (item) => openAbove(navigation, item));

  const known: KnownRoom | undefined = stored ?? (asked.answer?.room as KnownRoom | undefined);
  // One source is taken whole, not merged field by field: a known room without fname does not
  // borrow it from the route. The type alone has more steps: a missing t falls back to the route's
  // t, then to 'c'.
  const { name, fname, prid, t = route.params.t ?? 'c' } = known ?? given ?? {};
  // Rights are worked out from the stored room alone, so an answer from the server does not count
  // here.
  const canEdit = usePermissions(stored)('edit-room');

  useEditButton(navigation, canEdit, () => {
    logEvent(events.RI_GO_RI_EDIT);
    navigation.navigate('RoomInfoEditView', { rid });
  });

  return (
    <ScrollView>
      <InfoCard
        avatar={{ text: name, type: t, rid }}
        title={fname || name}
        lines={[['群号：', name]]}
        onMessage={known && (() => openRoom(() => stored ?? { rid, name, fname, prid, t }, showFailure))}
        isOpening={isOpening}
      />
      {known ? (
        <RoomTexts room={known} />
      ) : isClosed(asked.error) ? (
        <Notice icon="channel-private" title={NO_ACCESS} />
      ) : (
        <FirstLoad failure={asked.failure} onRetry={asked.retry} />
      )}
    </ScrollView>
  );
}

/** How "none given" names what is missing; other languages say it with the labels' own words. */
const CHINESE_LABELS = { description: '群描述', topic: '群主题', announcement: '群公告' };

/** What the room says of itself. */
function RoomTexts({ room }: { room: KnownRoom }) {
  const { backgroundColor } = useColors();
  // An empty string counts as missing too, because of the ||. A room without a topic gets the
  // "none given" sentence with 群主题 in it for Chinese, wrapped in double underscores.
  const text = (key: keyof typeof CHINESE_LABELS) => {
    const label = speaksChinese() ? CHINESE_LABELS[key] : i18n.t(key);
    return room[key] || `__${i18n.t('No_label_provided', { label })}__`;
  };
  return (
    <View style={[styles.texts, { backgroundColor }]}>
      <InfoItem
        label={i18n.t('Description')}
        text={text('description')}
        testID="room-info-view-description"
      />
      <InfoItem label={i18n.t('Topic')} text={text('topic')} testID="room-info-view-topic" />
      <InfoItem
        label={i18n.t('Announcement')}
        text={text('announcement')}
        testID="room-info-view-announcement"
      />
      {room.broadcast ? (
        <InfoItem
          label={i18n.t('Broadcast_Channel')}
          text={i18n.t('Broadcast_channel_Description')}
          testID="room-info-view-broadcast"
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  texts: { marginTop: 10, padding: 15, gap: 20, borderRadius: 4 },
});
