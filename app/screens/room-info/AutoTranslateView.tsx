/*
 * Lets the user switch a room's automatic translation and choose its language. The switch and the
 * checked language are read from the stored room, not from local state, so a change shows only
 * once it has reached the store, and a failed one leaves them as they were. Local state merely
 * marks what is being saved, for the loading indicators. Both kinds of change go through one
 * function that logs, saves and reports failure.
 */
import { Fragment, useState } from 'react';
import { StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { getContext } from '@/sync/context';
import { saveTranslation, type TranslationChange } from '@/sync/rooms/saveTranslation';
import * as List from '@/ui/List';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Switch } from '@/ui/Switch';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { useStoredRoom } from './storedRoom';

/** Whether a room's messages are translated for the user, and into what. It shows what the server has. */
export function AutoTranslateView({ route }: ScreenProps<'AutoTranslateView'>) {
  // The room can be missing; the switch and its row are then disabled, and saving does nothing.
  const { room } = useStoredRoom(route.params.rid);
  // Loaded apart from the room, so the switch can be used while the languages are still on their
  // way or have failed.
  const languages = useAnswer('languages', ({ client }) => client.getSupportedLanguagesAutoTranslate());
  // On their way to the server.
  const [isSwitching, setSwitching] = useState(false);
  // The language whose saving is marked by an indicator. It doesn't decide which row is checked.
  const [chosen, setChosen] = useState<string>();

  // Failures of the request are caught and shown here and not passed on. The callers rely on this,
  // as they clear their indicators after awaiting it without a try of their own.
  const save = async (change: TranslationChange, event: string, failureEvent: string) => {
    const context = getContext();
    if (!context || !room) return;
    logEvent(event);
    try {
      await saveTranslation(context, room.rid, change);
    } catch (error) {
      logEvent(failureEvent);
      showFailure(error);
    }
  };
  const toggle = async (autoTranslate: boolean) => {
    // Disables the switch until the answer is there, so two opposite changes can't be under way at
    // once.
    setSwitching(true);
    await save({ autoTranslate }, events.AT_TOGGLE_TRANSLATE, events.AT_TOGGLE_TRANSLATE_F);
    setSwitching(false);
  };
  const choose = async (language: string) => {
    // The rows stay pressable while a language is saved, so a second choice may overtake the
    // first.
    setChosen(language);
    await save({ autoTranslateLanguage: language }, events.AT_SET_LANG, events.AT_SET_LANG_F);
    // Clears the mark only if it is still this language's. If German is chosen and then French
    // before German is saved, the end of the German request leaves the mark on French, and the
    // French one removes it.
    setChosen((latest) => (latest === language ? undefined : latest));
  };

  // The list of languages gives way to the first-load placeholder, with its retry, as long as
  // there is no answer.
  return (
    <ThemedSafeAreaView testID="auto-translate-view">
      <ThemedStatusBar />
      <List.Container testID="auto-translate-view-list">
        <List.Section>
          <List.Separator />
          <List.Item
            title="Enable_Auto_Translate"
            disabled={!room}
            testID="auto-translate-view-switch"
            control={() => (
              <>
                {isSwitching && <LoadingIndicator style={styles.saving} />}
                <Switch
                  value={Boolean(room?.autoTranslate)}
                  disabled={!room || isSwitching}
                  onValueChange={(isOn) => void toggle(isOn)}
                  accessibilityLabel={i18n.t('Enable_Auto_Translate')}
                />
              </>
            )}
          />
          <List.Separator />
        </List.Section>
        {languages.answer ? (
          <List.Section>
            <List.Separator />
            {languages.answer.map(({ language, name }) => (
              <Fragment key={language}>
                <List.Item
                  title={name || language}
                  translateTitle={false}
                  onPress={() => void choose(language)}
                  choice={{ role: 'radio', checked: room?.autoTranslateLanguage === language }}
                  right={chosen === language ? () => <LoadingIndicator style={null} /> : undefined}
                  testID={`auto-translate-view-${language}`}
                />
                <List.Separator />
              </Fragment>
            ))}
          </List.Section>
        ) : (
          <FirstLoad failure={languages.failure} onRetry={languages.retry} />
        )}
      </List.Container>
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({ saving: { marginEnd: 12 } });
