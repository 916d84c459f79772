/*
 * Lists the options of a sheet as rows with a picture, a label and a check mark when chosen. The
 * owner holds the choice: a press hands the item to `onSelect`, and the mark changes when a new
 * `selected` comes in. That array isn't part of `data`, so the list gets it as `extraData` too.
 * Taps persist so that a row can be pressed at once while the keyboard of a search field is up.
 */
import { Image } from 'expo-image';
import { FlatList, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';

import * as List from '../List';
import { sharedStyles } from '../sharedStyles';
import { Touchable } from '../Touchable';
import { CheckMark } from './CheckMark';
import type { Choice } from './types';

type Props = {
  items: Choice[];
  selected: unknown[];
  onSelect: (item: Choice) => void;
  /** Stands in place of "nothing found". */
  failure?: string;
};

/**
 * Gives a row's test ID its ending: the value's own `name` if it is an object with one that isn't
 * empty, otherwise the label in lower case. A value of `{ name: 'general' }` gives general, while
 * 7 with the label Red gives red.
 */
function findName({ value, label }: Choice) {
  const name = typeof value === 'object' && value !== null && 'name' in value && value.name;
  return name || label.toLowerCase();
}

/** The rows of a choice. */
export function MultiSelectItems({ items, selected, onSelect, failure }: Props) {
  const { titleText, infoText } = useColors();
  return (
    <FlatList
      data={items}
      keyExtractor={({ value }) => String(value)}
      extraData={selected}
      keyboardShouldPersistTaps="always"
      ItemSeparatorComponent={List.Separator}
      contentContainerStyle={styles.content}
      ListEmptyComponent={
        <Text style={[sharedStyles.textRegular, styles.empty, { color: infoText }]}>
          {failure ?? i18n.t('No_results_found')}
        </Text>
      }
      renderItem={({ item }) => {
        // Objects are compared by identity: an equal copy of a chosen value is not marked.
        const isSelected = selected.includes(item.value);
        return (
          <Touchable
            onPress={() => onSelect(item)}
            choice={{ role: 'checkbox', checked: isSelected }}
            accessibilityLabel={item.label}
            style={styles.row}
            testID={`multi-select-item-${findName(item)}`}
          >
            {item.renderImage?.(24)}
            {item.imageUrl ? (
              <Image source={item.imageUrl} accessibilityLabel="" style={styles.image} />
            ) : null}
            <View style={styles.label}>
              <Text numberOfLines={1} style={[sharedStyles.textRegular, styles.text, { color: titleText }]}>
                {item.label}
              </Text>
            </View>
            {isSelected && <CheckMark />}
          </Touchable>
        );
      }}
    />
  );
}

/**
 * The negative `outlineOffset` draws the outline inside the row, where the edge of the scrolling
 * list can't cut it off.
 */
const styles = StyleSheet.create({
  content: { paddingBottom: 36 },
  row: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingStart: 16,
    outlineOffset: -2,
  },
  image: { width: 24, height: 24, borderRadius: 2 },
  label: { flex: 1 },
  text: { fontSize: 16 },
  empty: { padding: 24, fontSize: 16, textAlign: 'center' },
});
