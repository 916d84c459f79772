import { useLayoutEffect } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import * as List from '../List';
import { scrollPersistTaps } from '../scrollPersistTaps';
import { SearchBox } from '../SearchBox';
import { sharedStyles } from '../sharedStyles';
import { ThemedSafeAreaView } from '../ThemedSafeAreaView';
import { type Search, useOptionSearch } from './useOptionSearch';

export type PickerOption = {
  /** A text key, or the text itself. */
  label: string;
  value: string | number | boolean | null;
  /** Fills "{{second}}" in the text of the label. */
  second?: number;
};

export type PickerParams = {
  title?: string;
  data?: PickerOption[];
  value?: PickerOption['value'];
  // A method: screens may take only the kind of value that their options hold.
  onChangeValue?(value: PickerOption['value']): void;
  /** Finds options for a text; its presence turns the search strip on. */
  onChangeText?: Search<PickerOption>;
  /** Leave the screen after a choice: the default. */
  goBack?: boolean;
};

type Props = {
  navigation: { goBack(): void; setOptions(options: { title: string }): void };
  route: { params?: PickerParams };
};

const NO_OPTIONS: PickerOption[] = [];

/** The screen on which one option is picked from a list that the calling screen hands over. */
export function PickerView({ navigation, route }: Props) {
  const { data = NO_OPTIONS, value, onChangeValue, onChangeText: search, goBack = true } = route.params ?? {};
  const { title } = route.params ?? {};
  const { options, onChangeText } = useOptionSearch(data, search);
  // Nothing chosen yet means the first option: the default.
  const selected = value || options.some((option) => option.value === value) ? value : options[0]?.value;

  useLayoutEffect(() => {
    if (title) navigation.setOptions({ title });
  }, [navigation, title]);

  const choose = (chosen: PickerOption['value']) => {
    onChangeValue?.(chosen);
    if (goBack) navigation.goBack();
  };

  return (
    <ThemedSafeAreaView>
      {search ? <SearchBox onChangeText={onChangeText} /> : null}
      <FlatList
        data={options}
        keyExtractor={(option) => String(option.value)}
        renderItem={({ item }) => (
          <List.Item
            title={i18n.t(item.label, { defaultValue: item.label, second: item.second })}
            translateTitle={false}
            onPress={() => choose(item.value)}
            choice={search ? undefined : { role: 'radio', checked: item.value === selected }}
          />
        )}
        ItemSeparatorComponent={List.Separator}
        ListHeaderComponent={options.length ? List.Separator : null}
        ListFooterComponent={options.length ? List.Separator : null}
        ListEmptyComponent={NoResults}
        contentContainerStyle={List.styles.contentContainerStyleFlatList}
        {...scrollPersistTaps}
      />
    </ThemedSafeAreaView>
  );
}

function NoResults() {
  const { titleText } = useColors();
  return (
    <View style={styles.empty}>
      <Text
        style={[
          sharedStyles.textSemibold,
          sharedStyles.textAlignCenter,
          styles.emptyText,
          { color: titleText },
        ]}
      >
        {i18n.t('No_results_found')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { paddingVertical: 56 },
  emptyText: { fontSize: 16 },
});
