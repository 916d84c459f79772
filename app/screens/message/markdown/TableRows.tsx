/*
 * Lays out the rows of a table in cells of one fixed width, both for the window in a message and
 * for the full screen. Text in the cells is drawn by InlineContent, so links and names work there
 * too.
 */
import { StyleSheet, Text, View } from 'react-native';

import { sharedStyles } from '@/ui/sharedStyles';

import { useBubbleColors } from '../bubbleColors';
import { InlineContent } from './InlineContent';
import type { Cell } from './parse';

/**
 * Both containers multiply this by the cells of the first row to get their own width, so cells and
 * containers must share it.
 */
export const CELL_WIDTH = 100;

export function TableRows({ rows }: { rows: Cell[][] }) {
  const { bodyText, codeBackground } = useBubbleColors();
  // Lines stand only between neighbours: of three rows the first two get a bottom border. The
  // outer frame is the container's.
  return rows.map((cells, index) => (
    <View
      key={index}
      style={[styles.row, { borderColor: codeBackground }, index < rows.length - 1 && styles.rowBorder]}
    >
      {cells.map(({ align, isHead, content }, place) => (
        <View
          key={place}
          style={[
            styles.cell,
            { borderColor: codeBackground },
            isHead && { backgroundColor: codeBackground },
            place < cells.length - 1 && styles.cellBorder,
          ]}
        >
          <Text
            style={[
              isHead ? sharedStyles.textSemibold : sharedStyles.textRegular,
              styles.text,
              { color: bodyText },
              align === 'center' && styles.center,
              align === 'right' && styles.right,
            ]}
          >
            <InlineContent content={content} />
          </Text>
        </View>
      ))}
    </View>
  ));
}

/**
 * The end border follows the writing direction, so it stays between the cells when the layout runs
 * from right to left.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  rowBorder: { borderBottomWidth: 1 },
  cell: { width: CELL_WIDTH, paddingHorizontal: 8, paddingVertical: 6 },
  cellBorder: { borderEndWidth: 1 },
  text: { fontSize: 14, lineHeight: 20 },
  center: { textAlign: 'center' },
  right: { textAlign: 'right' },
});
