/*
 * Sets how the account alerts on desktops and by push. The preferences are fetched first, and
 * until they arrive `FirstLoad` takes the place of the list and offers a retry. A row opens the
 * shared picker, and the picked value goes to `save`, which shows it at once, sends it in turn and
 * takes it back on failure.
 */
import { useState } from 'react';

import i18n, { type TextKey } from '@/i18n';
import { showFailure } from '@/lib/showFailure';
import { NavigationService } from '@/navigation/NavigationService';
import { inOrder } from '@/platform/inOrder';
import { LEVELS } from '@/screens/room-info/notificationOptions';
import { ChosenOption } from '@/screens/shared/ChosenOption';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { getContext } from '@/sync/context';
import * as List from '@/ui/List';
import type { PickerOption } from '@/ui/PickerView';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

type Value = PickerOption['value'];
/**
 * The names are also the keys in the server's answer and in what is sent back, so they can't be
 * renamed here alone.
 */
type Field = 'desktopNotifications' | 'mobileNotifications';

const SECTIONS: { field: Field; title: TextKey; info: TextKey; testID: string }[] = [
  {
    field: 'desktopNotifications',
    title: 'Desktop_Notifications',
    info: 'Desktop_Alert_info',
    testID: 'user-notification-preference-view-alert',
  },
  {
    field: 'mobileNotifications',
    title: 'Push_Notifications',
    info: 'Push_Notifications_Alert_Info',
    testID: 'user-notification-preference-view-push-notification',
  },
];

/** The last choice must also be the last to arrive. */
const runInOrder = inOrder();

/** How the account makes itself heard on all its devices. */
export function UserNotificationPrefView() {
  const { id = '' } = useAppSelector(getUserSelector);
  const { answer, failure, retry } = useAnswer(id, ({ client }) => client.getUserPreferences(id));
  const [chosen, setChosen] = useState<Partial<Record<Field, Value>>>({});
  // Choices made here lie over the fetched answer. If the answer says 'all' for both and the user
  // has picked 'nothing' for desktop, desktop shows 'nothing' and mobile still 'all'.
  const preferences = { ...(answer?.preferences as typeof chosen | undefined), ...chosen };

  const save = async (field: Field, value: Value) => {
    // Must be read before the new value is set, as it is what the row returns to if saving fails.
    const before = preferences[field];
    setChosen((last) => ({ ...last, [field]: value }));
    try {
      await runInOrder(async () => getContext()?.client.setUserPreferences(id, { [field]: value }));
    } catch (error) {
      // Only a value that still stands is taken back. If the user picked A and then B, a failure
      // of A leaves B alone.
      setChosen((last) => (last[field] === value ? { ...last, [field]: before } : last));
      showFailure(error);
    }
  };
  const choose = (field: Field) =>
    NavigationService.navigate('PickerView', {
      title: i18n.t('Alert'),
      data: LEVELS,
      value: preferences[field],
      // `save` handles its own errors, so the promise can be dropped.
      onChangeValue: (value) => void save(field, value),
    });

  return (
    <ThemedSafeAreaView testID="user-notification-preference-view">
      <ThemedStatusBar />
      {answer ? (
        <List.Container>
          {SECTIONS.map(({ field, title, info, testID }) => (
            <List.Section key={field} title={title}>
              <List.Separator />
              <List.Item
                title="Alert"
                onPress={() => choose(field)}
                right={() => <ChosenOption options={LEVELS} value={preferences[field]} />}
                testID={testID}
              />
              <List.Separator />
              <List.Info info={info} />
            </List.Section>
          ))}
        </List.Container>
      ) : (
        <FirstLoad failure={failure} onRetry={retry} />
      )}
    </ThemedSafeAreaView>
  );
}
