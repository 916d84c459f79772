/*
 * Lays emojis out in a grid of square cells, drawn as a virtualised list of rows. The width
 * decides the number of columns, the emojis are cut into rows of that length, and the width left
 * over is shared between both sides.
 */
import { memo, useMemo } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';

import { listPersistTaps } from '@/ui/listPersistTaps';
import { Touchable } from '@/ui/Touchable';

import { EmojiGlyph } from './EmojiGlyph';
import type { EmojiChoice } from './frequentEmojis';

/**
 * Also the height of a row. `getItemLayout` places rows by it without measuring, so the styles
 * must keep to the same number.
 */
const CELL = 50;
/** As many as a phone shows at once. */
const FIRST_CELLS = 45;

/**
 * At least one, as the count is divided by later. A width of 375 gives 7 columns and leaves 12.5
 * on either side.
 */
const countColumns = (width: number) => Math.max(Math.floor(width / CELL), 1);

type Props = {
  emojis: EmojiChoice[];
  width: number;
  /** Left free under the last row. */
  endSpace?: number;
  onSelect: (emoji: EmojiChoice) => void;
};

/** One page's grid. Only the rows in and near sight are drawn. */
export const EmojiCategory = memo(function EmojiCategory({ emojis, width, endSpace, onSelect }: Props) {
  const columns = countColumns(width);
  // With 7 columns, 16 emojis become rows of 7, 7 and 2. Memoised so that unchanged rows keep
  // their identity and `EmojiRow` can skip drawing them.
  const rows = useMemo(
    () =>
      Array.from({ length: Math.ceil(emojis.length / columns) }, (_, row) =>
        emojis.slice(row * columns, (row + 1) * columns),
      ),
    [emojis, columns],
  );
  return (
    <FlatList
      key={`emoji-category-${width}`}
      data={rows}
      keyExtractor={([first]) => first?.content ?? ''}
      renderItem={({ item }) => <EmojiRow emojis={item} onSelect={onSelect} />}
      getItemLayout={(_, index) => ({ length: CELL, offset: CELL * index, index })}
      initialNumToRender={Math.ceil(FIRST_CELLS / columns)}
      windowSize={5}
      removeClippedSubviews
      contentContainerStyle={{ paddingHorizontal: (width - columns * CELL) / 2, paddingBottom: endSpace }}
      {...listPersistTaps}
    />
  );
});

const EmojiRow = memo(function EmojiRow({ emojis, onSelect }: Pick<Props, 'emojis' | 'onSelect'>) {
  return (
    <View style={styles.row}>
      {emojis.map((emoji) => (
        <Touchable
          key={emoji.content}
          onPress={() => onSelect(emoji)}
          pressedStyle={styles.pressed}
          style={styles.cell}
          testID={`reaction-picker-${emoji.content}`}
        >
          <EmojiGlyph emoji={emoji} fontSize={36} size={34} />
        </Touchable>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: CELL },
  cell: { width: CELL, height: CELL, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
  pressed: { opacity: 0.7 },
});
