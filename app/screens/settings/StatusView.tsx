/*
 * Lets the user pick a status and write a few words beside it. Tapping another status sends it at
 * once, while the words wait for Done in the header. Both go through `savePresence`, which sends
 * one call after the other and updates the store once the server has accepted. Until then local
 * state lies over the store: `chosenStatus` for the status, `typed` for the words.
 */
import { Fragment, useEffectEvent, useLayoutEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import i18n, { type TextKey } from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { errorText, undoneText } from '@/lib/errorText';
import { events, findEvent, logError, logEvent } from '@/lib/log';
import type { ScreenProps } from '@/navigation/types';
import { inOrder } from '@/platform/inOrder';
import { StatusGlyph } from '@/screens/shared/StatusGlyph';
import { store, useAppSelector } from '@/store';
import { setUser } from '@/store/actions/login';
import { getUserSelector } from '@/store/selectors';
import type { Presence, UserStatus } from '@/store/types';
import { getContext, isCurrent } from '@/sync/context';
import { watchScreen } from '@/sync/watchScreen';
import { FormTextInput } from '@/ui/FormTextInput';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { LoadingModal } from '@/ui/LoadingModal';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

/**
 * The first part is what the server and the event names use, the second is the label's key.
 * 'offline' is shown as Invisible and can be left out by a server setting.
 */
const STATUSES: [UserStatus, TextKey][] = [
  ['online', 'Online'],
  ['busy', 'Busy'],
  ['away', 'Away'],
  ['offline', 'Invisible'],
];

/** Each call sends both parts of a presence, so one that overtook another would undo it. */
const runInOrder = inOrder();

/** Only `news` is what the user changed now. Of a text that wasn't typed here another device may have a newer one. */
const savePresence = (typed: string | undefined, news: Presence) =>
  runInOrder(async () => {
    // Context and store are read when the call's turn comes, not when the user taps, so a call
    // that waited builds on what the one before it has stored.
    const context = getContext();
    if (!context) return;
    // The news wins over the store. With 'online' and 'Lunch' stored, nothing typed and `{ status:
    // 'busy' }` as news, the server gets 'busy' and 'Lunch'.
    const { status = 'online', statusText = '' } = { ...store.getState().login.user, ...news };
    await context.client.setUserStatus(status, typed ?? statusText);
    // The user may have switched servers during the request, and this presence must not end up in
    // the state of another account.
    if (isCurrent(context)) store.dispatch(setUser(news));
  });

/** Sets what others see of the user: there or not, and a few words. */
export function StatusView({ navigation }: ScreenProps<'StatusView'>) {
  const { status: storedStatus = 'online', statusText: storedText } = useAppSelector(getUserSelector);
  const isMasterDetail = useAppSelector(({ app }) => app.isMasterDetail);
  const canHide = useAppSelector(({ settings }) => settings.Accounts_AllowInvisibleStatusOption ?? true);
  // Undefined means the field hasn't been touched and follows the store. An empty string means the
  // user has cleared it, and `??` lets that stand.
  const [typed, setTyped] = useState<string>();
  const text = typed ?? storedText ?? '';
  const [isSaving, setSaving] = useState(false);
  /** Chosen, and still on its way to the server. */
  const [chosenStatus, setChosenStatus] = useState<UserStatus>();
  const status = chosenStatus ?? storedStatus;

  const choose = async (chosen: UserStatus) => {
    logEvent(findEvent(`STATUS_${chosen.toUpperCase()}`));
    // `status` includes a choice still on its way, so a second tap on the same row sends nothing
    // more.
    if (chosen === status) return;
    setChosenStatus(chosen);
    try {
      await savePresence(typed, { status: chosen });
    } catch (error) {
      logEvent(events.SET_STATUS_FAIL);
      logError(error);
      const reason = errorText(error);
      if (reason) showErrorAlert(reason);
    } finally {
      // Tap Busy, then Away: when Busy is done, the last choice is Away and stays marked. Clearing
      // it regardless would make the mark jump back while Away is still being sent. After a
      // failure the stored status shows again.
      setChosenStatus((last) => (last === chosen ? undefined : last));
    }
  };

  // The header's button is set up only when the navigation or layout changes, not at each
  // keystroke. As an effect event this function still sees the text of the latest render.
  const submit = useEffectEvent(async () => {
    logEvent(events.STATUS_DONE);
    if (text === storedText) return navigation.goBack();
    const isAwaited = watchScreen();
    setSaving(true);
    try {
      // The text is passed twice: as what is sent to the server, and as the news that goes into
      // the store afterwards.
      await savePresence(text, { statusText: text });
      logEvent(events.STATUS_CUSTOM);
      AppEventEmitter.emit('Toast', { message: i18n.t('Status_saved_successfully') });
      // The user may have left while the text was being saved, and going back then would close a
      // different screen.
      if (isAwaited()) navigation.goBack();
    } catch (error) {
      // The screen stays, and with it what was typed.
      logEvent(events.STATUS_CUSTOM_F);
      logError(error);
      AppEventEmitter.emit('Toast', {
        message: undoneText(error, i18n.t('error-could-not-change-status')),
      });
    } finally {
      setSaving(false);
    }
  });

  useLayoutEffect(() => {
    navigation.setOptions({
      // A tablet's sheet has a way out of its own.
      ...(!isMasterDetail && {
        headerLeft: () => <HeaderButton.CancelModal onPress={() => navigation.goBack()} />,
      }),
      headerRight: () => (
        <HeaderButton.Container>
          <HeaderButton.Item title={i18n.t('Done')} onPress={() => submit()} testID="status-view-submit" />
        </HeaderButton.Container>
      ),
    });
  }, [navigation, isMasterDetail]);

  return (
    <ThemedSafeAreaView testID="status-view">
      <ThemedStatusBar />
      <ScrollView {...scrollPersistTaps}>
        <FormTextInput
          value={text}
          onChangeText={setTyped}
          placeholder={i18n.t('What_are_you_doing_right_now')}
          containerStyle={styles.field}
          inputStyle={styles.input}
          left={
            <View style={styles.current} testID={`status-view-current-${status}`}>
              <StatusGlyph status={status} size={24} />
            </View>
          }
          testID="status-view-input"
        />
        <List.Separator />
        {STATUSES.filter(([id]) => id !== 'offline' || canHide).map(([id, label]) => (
          <Fragment key={id}>
            <List.Item
              title={label}
              left={() => <StatusGlyph status={id} size={24} />}
              onPress={() => choose(id)}
              choice={{ role: 'radio', checked: id === status }}
              // The field above shows it.
              right={null}
              testID={`status-view-${id}`}
            />
            <List.Separator />
          </Fragment>
        ))}
      </ScrollView>
      <LoadingModal visible={isSaving} />
    </ThemedSafeAreaView>
  );
}

/**
 * The glyph starts at 12 and is 24 wide, so it ends at 36, and the input's padding of 48 leaves
 * another 12 before the text. In the height of 48 it has 12 above and below. Without
 * `pointerEvents: 'none'` it would catch taps meant for the field.
 */
const styles = StyleSheet.create({
  field: { marginTop: 0 },
  input: { height: 48, paddingStart: 48, borderWidth: 0 },
  current: { position: 'absolute', top: 12, start: 12, pointerEvents: 'none' },
});
