/*
 * Draws the notification preferences of one room from a table of sections and saves each change as
 * it is made, with no draft and no save button. The screen walks SECTIONS and hands every row to
 * Preference, which draws a switch or a row that opens the picker, depending on whether the field
 * has a list of options. Values come from the stored record when there is one, otherwise from the
 * room in the route parameters. Writes go to the stored record alone, so until it is there the
 * rows can be read but a change has no effect.
 */
import { Fragment } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n, { type TextKey } from '@/i18n';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { ChosenOption } from '@/screens/shared/ChosenOption';
import { getContext } from '@/sync/context';
import { type NotificationField, saveNotificationPreference } from '@/sync/rooms/notificationPreferences';
import * as List from '@/ui/List';
import { Switch } from '@/ui/Switch';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { type ChoiceField, OPTIONS } from './notificationOptions';
import { useStoredRoom } from './storedRoom';
import type { KnownRoom } from './types';

/**
 * The test ID is only the tail: Preference turns 'alert' into
 * 'notification-preference-view-alert'.
 */
type Row = { title: TextKey; testID: string; field: NotificationField };
/**
 * The info is a function because it may need the room's name, and because its text is then
 * translated while rendering, not once when the module loads.
 */
type Section = { title?: TextKey; rows: Row[]; info?: (room: KnownRoom) => string };

/**
 * The order here is the order on the screen. Each section needs at least one row, since the field
 * of its first row serves as its React key.
 */
const SECTIONS: Section[] = [
  {
    rows: [{ title: 'Receive_Notification', testID: 'receive-notification', field: 'disableNotifications' }],
    info: ({ name }) => i18n.t('Receive_notifications_from', { name }),
  },
  {
    rows: [{ title: 'Receive_Group_Mentions', testID: 'group-mentions', field: 'muteGroupMentions' }],
    info: () => i18n.t('Receive_Group_Mentions_Info'),
  },
  {
    rows: [{ title: 'Show_Unread_Counter', testID: 'unread-count', field: 'hideUnreadStatus' }],
    info: () => i18n.t('Show_Unread_Counter_Info'),
  },
  {
    title: 'In_App_And_Desktop',
    rows: [{ title: 'Alert', testID: 'alert', field: 'desktopNotifications' }],
    info: () => i18n.t('In_App_and_Desktop_Alert_info'),
  },
  {
    title: 'Push_Notifications',
    rows: [{ title: 'Alert', testID: 'push-notification', field: 'mobilePushNotifications' }],
    info: () => i18n.t('Push_Notifications_Alert_Info'),
  },
  {
    title: 'Desktop_Options',
    rows: [
      { title: 'Audio', testID: 'audio', field: 'audioNotifications' },
      { title: 'Sound', testID: 'sound', field: 'audioNotificationValue' },
      {
        title: 'Notification_Duration',
        testID: 'notification-duration',
        field: 'desktopNotificationDuration',
      },
    ],
  },
  { title: 'Email', rows: [{ title: 'Alert', testID: 'email-alert', field: 'emailNotifications' }] },
];

/**
 * An entry in OPTIONS is what makes a field a choice; a field without one becomes a switch. The
 * guard also narrows the type, so that OPTIONS[field] can be read without a cast.
 */
const isChoice = (field: NotificationField): field is ChoiceField => field in OPTIONS;

/** How one room makes itself heard. */
export function NotificationPrefView({ route }: ScreenProps<'NotificationPrefView'>) {
  const { rid, room: known = {} } = route.params;
  const { room: stored } = useStoredRoom(rid);
  // The stored record replaces the known room as a whole; the two are not merged field by field.
  const room = stored ?? known;

  return (
    <ThemedSafeAreaView testID="notification-preference-view">
      <ThemedStatusBar />
      <List.Container testID="notification-preference-view-list">
        {SECTIONS.map(({ title, rows, info }) => (
          <List.Section key={rows[0]!.field} title={title}>
            <List.Separator />
            {rows.map((row) => (
              <Fragment key={row.field}>
                <Preference {...row} room={room} stored={stored} />
                <List.Separator />
              </Fragment>
            ))}
            {info ? <List.Info info={info(room)} translateInfo={false} /> : null}
          </List.Section>
        ))}
      </List.Container>
    </ThemedSafeAreaView>
  );
}

type PreferenceProps = Row & {
  room: KnownRoom;
  /** Only what is stored can be changed. */ stored?: SubscriptionRecord;
};

function Preference({ title, testID, field, room, stored }: PreferenceProps) {
  // The context is read when the value changes, not when the row is drawn. Without a context or a
  // stored record the change is dropped silently.
  const save = (value: string | number | boolean | null) => {
    const context = getContext();
    if (context && stored) void saveNotificationPreference(context, stored, field, value);
  };
  const row = { title, testID: `notification-preference-view-${testID}` };
  // The switch shows the opposite of the field and saves the opposite of the switch. With
  // hideUnreadStatus at true it is off, and turning it on saves false. A field that is not set yet
  // shows as on.
  if (!isChoice(field)) {
    // The fields say what is off.
    const toggle = () => (
      <Switch
        value={!room[field]}
        onValueChange={(isOn) => save(!isOn)}
        accessibilityLabel={i18n.t(title)}
        testID={field}
      />
    );
    return <List.Item {...row} control={toggle} />;
  }
  // The picker gets the raw value of the field and save itself as its callback, so a choice takes
  // the same way to the record as a switch does.
  const choose = () =>
    NavigationService.navigate('PickerView', {
      title: i18n.t(title),
      data: OPTIONS[field],
      value: room[field],
      onChangeValue: save,
    });
  return (
    <List.Item
      {...row}
      onPress={choose}
      showActionIndicator
      right={() => <ChosenOption options={OPTIONS[field]} value={room[field]} />}
    />
  );
}
