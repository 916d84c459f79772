import { Fragment, useState } from 'react';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { FirstLoad } from '@/screens/shared/FirstLoad';
import { useAnswer } from '@/screens/shared/useAnswer';
import { getContext } from '@/sync/context';
import { saveTranslation } from '@/sync/rooms/saveTranslation';
import { useColors } from '@/theme';
import * as List from '@/ui/List';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Switch } from '@/ui/Switch';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { useStoredRoom } from './storedRoom';

const COLUMNS = ['auto_translate', 'auto_translate_language'];

type Change = Parameters<typeof saveTranslation>[2];

/** Whether a room's messages are translated for the user, and into what. It shows what the server has. */
export function AutoTranslateView({ route }: ScreenProps<'AutoTranslateView'>) {
  const { tintColor } = useColors();
  const { room } = useStoredRoom(route.params.rid, COLUMNS);
  const languages = useAnswer('languages', ({ client }) => client.getSupportedLanguagesAutoTranslate());
  /** On its way to the server. */
  const [change, setChange] = useState<Change>();

  const save = async (next: Change) => {
    const context = getContext();
    if (!context || !room || change) return;
    const isSwitch = 'autoTranslate' in next;
    logEvent(isSwitch ? events.AT_TOGGLE_TRANSLATE : events.AT_SET_LANG);
    setChange(next);
    try {
      await saveTranslation(context, room, next);
    } catch (error) {
      logEvent(isSwitch ? events.AT_TOGGLE_TRANSLATE_F : events.AT_SET_LANG_F);
      showFailure(error);
    }
    setChange(undefined);
  };

  return (
    <ThemedSafeAreaView testID="auto-translate-view">
      <ThemedStatusBar />
      <List.Container testID="auto-translate-view-list">
        <List.Section>
          <List.Separator />
          <List.Item
            title="Enable_Auto_Translate"
            testID="auto-translate-view-switch"
            right={() => (
              <Switch
                value={Boolean(room?.autoTranslate)}
                disabled={!room || Boolean(change)}
                onValueChange={(autoTranslate) => void save({ autoTranslate })}
                accessibilityLabel={i18n.t('Enable_Auto_Translate')}
              />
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
                  onPress={() => void save({ autoTranslateLanguage: language })}
                  choice={{ role: 'radio', checked: room?.autoTranslateLanguage === language }}
                  right={() => {
                    if (change?.autoTranslateLanguage === language) return <LoadingIndicator style={null} />;
                    const isChosen = room?.autoTranslateLanguage === language;
                    return isChosen ? <List.Icon name="check" color={tintColor} /> : null;
                  }}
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
