/*
 * Lists LANGUAGES as radio rows and hands a pressed one to changeLanguage. The screen has no state
 * of its own: the mark follows the user's language in the store, so it moves when that changes and
 * not at the press. A press on the language already in use does nothing.
 */
import { FlatList } from 'react-native';

import { LANGUAGES } from '@/i18n';
import { useAppSelector } from '@/store';
import { changeLanguage } from '@/sync/session/changeLanguage';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

export function LanguageView() {
  // If this matches no entry, no row is checked and a press on any of them counts as a change.
  const current = useAppSelector((state) => state.login.user.language);

  return (
    <ThemedSafeAreaView testID="language-view">
      <ThemedStatusBar />
      <FlatList
        data={LANGUAGES}
        keyExtractor={({ value }) => value}
        renderItem={({ item: { label, value } }) => (
          <List.Item
            title={label}
            translateTitle={false}
            testID={`language-view-${value}`}
            choice={{ role: 'radio', checked: value === current }}
            onPress={() => value !== current && void changeLanguage(value)}
          />
        )}
        ItemSeparatorComponent={List.Separator}
        ListHeaderComponent={List.Separator}
        ListFooterComponent={List.Separator}
        contentContainerStyle={List.styles.contentContainerStyleFlatList}
      />
    </ThemedSafeAreaView>
  );
}
