/*
 * Loads a visitor's conversation and shows it as a card with details below. The upper card appears
 * at once with the names already at hand, while the details wait for describe, which fetches the
 * room, its visitor and its department. Until these arrive, FirstLoad takes their place and offers
 * the retry. Editing goes through describe a second time, so the edit screen starts from fresh
 * data and not from the answer on the card.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import type { Visitor, ServerRoom } from '@/client/operations/types';
import i18n from '@/i18n';
import { formatMessageTime } from '@/lib/dates';
import { describeUserAgent } from '@/lib/describeUserAgent';
import { events, logError, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import type { LivechatEditParams } from '@/screens/desk/types';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import type { ServerContext } from '@/sync/context';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';

import { usePermissions, useStoredRoom } from '../storedRoom';
import { InfoCard } from './InfoCard';
import { InfoItem } from './InfoItem';
import { useEditButton } from './useEditButton';
import { openAbove, useOpening } from './useOpening';

/**
 * The room has to come first, because the IDs of the visitor and the department stand in it; those
 * two are then fetched side by side. A failed visitor request fails the whole, while a failed
 * department request only goes to logError. A room without v gives no visitor.
 */
async function describe({ client }: ServerContext, rid: string) {
  const { room } = await client.getRoomInfo(rid);
  const { v, departmentId } = room;
  const [visitor, department] = await Promise.all([
    v && client.getVisitorInfo(v._id).then((answer) => answer.visitor),
    // The rest tells enough without its name.
    departmentId
      ? client.getDepartmentInfo(departmentId).then((answer) => answer.department.name, logError)
      : undefined,
  ]);
  return { room, visitor, department: department ?? undefined };
}

/** The card of a visitor and of their conversation with the service desk. */
export function ConversationInfo({ navigation, route }: ScreenProps<'RoomInfoView'>) {
  const { rid, room: given } = route.params;
  const { room: stored } = useStoredRoom(rid);
  const asked = useAnswer(rid, (context) => describe(context, rid));
  const { isOpening, openRoom } = useOpening(navigation, (item) => openAbove(navigation, item));
  const { room, visitor, department } = asked.answer ?? {};

  // The stored room comes first, then the server's answer, then what navigation passed, so a name
  // can show before anything is loaded. The whole object is chosen, not field by field.
  const { name, fname } = stored ?? room ?? given ?? {};
  const canEdit = usePermissions(stored)('edit-room');
  // This has its own opening state, apart from the one for messages, so the edit button and the
  // message button show their progress independently.
  const editing = useOpening(navigation, (params: LivechatEditParams) => {
    logEvent(events.RI_GO_LIVECHAT_EDIT);
    navigation.navigate('LivechatEditView', params);
  });
  // All tags are sent with each change: what the card has shown since before the last one would undo it.
  const findNewest = async (context: ServerContext): Promise<LivechatEditParams> => {
    const { room, visitor } = await describe(context, rid);
    // The edit screen needs a visitor as roomUser, so the navigation is stopped here if the
    // conversation has none.
    if (!visitor) throw new Error('The conversation is without its visitor');
    return { rid, room, roomUser: visitor };
  };
  // The button depends on the right as well as on a visitor already loaded, so it isn't offered
  // while the first answer is pending.
  useEditButton(
    navigation,
    canEdit && Boolean(visitor),
    () => void editing.openRoom(findNewest, showFailure),
    editing.isOpening,
  );

  return (
    <ScrollView>
      <InfoCard
        avatar={{ text: name, type: 'l', rid }}
        title={fname || name || undefined}
        lines={[['群号：', name]]}
        onMessage={() => openRoom(() => stored ?? { ...given, rid, name, fname, t: 'l' }, showFailure)}
        isOpening={isOpening}
      />
      {room && visitor ? (
        <Details room={room} visitor={visitor} department={department} />
      ) : (
        <FirstLoad failure={asked.failure} onRetry={asked.retry} />
      )}
    </ScrollView>
  );
}

type DetailsProps = { room: ServerRoom; visitor: Visitor; department?: string };

/**
 * Rows are listed without checks, since InfoItem draws nothing for an empty or absent text. A new
 * optional field can be added the same way.
 */
function Details({ room, visitor, department }: DetailsProps) {
  const { backgroundColor } = useColors();
  const { os, browser } = describeUserAgent(visitor.userAgent);
  return (
    <View style={[styles.details, { backgroundColor }]}>
      <Heading text={i18n.t('User')} />
      <LocalTime utc={visitor.utc} />
      <InfoItem label={i18n.t('Username')} text={visitor.username} />
      <InfoItem label={i18n.t('Email')} text={list(visitor.visitorEmails?.map(({ address }) => address))} />
      <InfoItem label={i18n.t('Phone')} text={list(visitor.phone?.map(({ phoneNumber }) => phoneNumber))} />
      <InfoItem label={i18n.t('IP')} text={visitor.ip} />
      <InfoItem label={i18n.t('OS')} text={os} />
      <InfoItem label={i18n.t('Browser')} text={browser} />
      <CustomFields values={visitor.livechatData} />
      <Heading text={i18n.t('Conversation')} />
      <InfoItem label={i18n.t('Agent')} text={room.servedBy?.username} />
      <InfoItem label="Facebook" text={room.facebook?.page?.name} />
      <InfoItem label="SMS" text={room.sms ? 'SMS Enabled' : undefined} />
      <InfoItem label={i18n.t('Topic')} text={room.topic} />
      <InfoItem label={i18n.t('Tags')} text={room.tags?.join(', ')} />
      <InfoItem label={i18n.t('Department')} text={department} />
      <CustomFields values={room.livechatData} />
    </View>
  );
}

/**
 * Puts one entry on each line. An absent list stays undefined and an empty one becomes '', and
 * InfoItem leaves out the row for both.
 */
const list = (entries: string[] | undefined) => entries?.join('\n');

function Heading({ text }: { text: string }) {
  const { titleText } = useColors();
  return (
    <Text
      accessibilityRole="header"
      style={[sharedStyles.textSemibold, styles.heading, { color: titleText }]}
    >
      {text}
    </Text>
  );
}

/**
 * The field names come from the data and serve as labels untranslated. Null or absent values give
 * no rows.
 */
const CustomFields = ({ values }: { values?: Record<string, string> | null }) =>
  Object.entries(values ?? {}).map(([name, value]) => <InfoItem key={name} label={name} text={value} />);

const HOUR = 3_600_000;
const MINUTE = 60_000;

/** What the clock shows where the visitor is. */
function LocalTime({ utc }: { utc?: number }) {
  const format = useAppSelector(({ settings }) => settings.Message_TimeFormat as string | undefined);
  if (!utc) return null;
  const now = new Date();
  // This is not the true moment but one shifted so that, formatted in the device's zone, it reads
  // as the visitor's clock. getTimezoneOffset is UTC minus local time in minutes. At 10:00 UTC on
  // a device at UTC+2 it is -120; for a visitor with utc 5 the sum is 10:00 - 2 h + 5 h = 13:00
  // UTC, which the device shows as 15:00, the visitor's time.
  const there = now.getTime() + now.getTimezoneOffset() * MINUTE + utc * HOUR;
  return <InfoItem label={i18n.t('Timezone')} text={`${formatMessageTime(there, format)} (UTC ${utc})`} />;
}

const styles = StyleSheet.create({
  details: { marginTop: 10, padding: 15, gap: 20, borderRadius: 4 },
  heading: { fontSize: 16 },
});
