/*
 * Sets the terms for an invite link and requests one with them. Both terms live in the store,
 * where each choice is written at once, so they outlast this screen and there is no separate step
 * to save them. The button asks for a link by room id alone and then goes to the screen that shows
 * it. Each term is a row that opens a sheet of fixed values.
 */
import { Text } from 'react-native';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import type { ScreenProps } from '@/navigation/types';
import { useAppDispatch, useAppSelector } from '@/store';
import { inviteLinksCreate, inviteLinksSetParams } from '@/store/actions/inviteLinks';
import { useColors } from '@/theme';
import { Button } from '@/ui/Button';
import * as List from '@/ui/List';
import { ChoiceSheet, MultiSelectItems, useChoiceSheet } from '@/ui/MultiSelect';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * Zero means no expiry and is a regular choice, shown in words by the row's label.
 */
const DAYS = [0, 1, 7, 15, 30];
/**
 * Zero means no limit here.
 */
const USES = [0, 1, 5, 10, 25, 50, 100];

/**
 * What one row needs. It keeps no choice of its own: the value comes in and changes go out through
 * the callback.
 */
type TermProps = {
  title: string;
  values: number[];
  /** What 0 stands for. */
  none: string;
  /**
   * Counts as 0 when absent, so a term that was never set reads as the one without a limit.
   */
  value?: number;
  onChange: (value: number) => void;
  testID: string;
};

/** A row whose value is chosen from a few. */
function Term({ title, values, none, value = 0, onChange, testID }: TermProps) {
  const { actionTintColor } = useColors();
  const { isShown, open, sheet } = useChoiceSheet();
  // Used for the row and for the items of its sheet, so the two can't differ: 7 reads "7", and 0
  // reads as the given words.
  const labelOf = (number: number) => (number ? String(number) : none);
  return (
    <>
      <List.Item
        title={title}
        onPress={open}
        showActionIndicator
        right={() => (
          <Text style={[sharedStyles.textRegular, { fontSize: 16, color: actionTintColor }]}>
            {labelOf(value)}
          </Text>
        )}
        testID={testID}
      />
      {isShown && (
        <ChoiceSheet {...sheet}>
          <MultiSelectItems
            items={values.map((number) => ({ value: number, label: labelOf(number) }))}
            selected={[value]}
            onSelect={(item) => {
              // The sheet is closed before the change is reported, whichever value is picked, even
              // the one already selected.
              sheet.onClose();
              // The cast holds because the items are built from numbers just above.
              onChange(item.value as number);
            }}
          />
        </ChoiceSheet>
      )}
    </>
  );
}

/** How long and how often the next invite link can be used. */
export function InviteUsersEditView({ route }: ScreenProps<'InviteUsersEditView'>) {
  const { rid } = route.params;
  const dispatch = useAppDispatch();
  // Read from the store, so a choice comes back to its row through the dispatch below.
  const { days, maxUses } = useAppSelector((state) => state.inviteLinks);

  // Gets only the term that changed, so the other isn't repeated with it.
  const change = (params: Parameters<typeof inviteLinksSetParams>[0]) => {
    logEvent(events.IU_EDIT_SET_LINK_PARAM);
    dispatch(inviteLinksSetParams(params));
  };

  // The terms aren't passed along with the room id. They must already be in the store, which holds
  // because each choice is dispatched as it is made.
  const create = () => {
    logEvent(events.IU_EDIT_CREATE_LINK);
    // Dispatched before navigating, without waiting for the link; the next screen reads it from
    // the store when it arrives.
    dispatch(inviteLinksCreate(rid));
    // Not a step back: pressed twice, that would leave the link's screen too.
    NavigationService.navigate('InviteUsersView', { rid });
  };

  return (
    <ThemedSafeAreaView testID="invite-users-edit-view">
      <ThemedStatusBar />
      <List.Container>
        <List.Section>
          <List.Separator />
          <Term
            title="Expiration_Days"
            values={DAYS}
            none={i18n.t('Never')}
            value={days}
            onChange={(value) => change({ days: value })}
            testID="invite-users-edit-view-days"
          />
          <List.Separator />
          <Term
            title="Max_number_of_uses"
            values={USES}
            none={i18n.t('No_limit')}
            value={maxUses}
            onChange={(value) => change({ maxUses: value })}
            testID="invite-users-edit-view-uses"
          />
          <List.Separator />
        </List.Section>
        <Button
          title={i18n.t('Generate_New_Link')}
          onPress={create}
          style={{ marginHorizontal: List.PADDING_HORIZONTAL, marginTop: 12 }}
          testID="invite-users-edit-view-create"
        />
      </List.Container>
    </ThemedSafeAreaView>
  );
}
