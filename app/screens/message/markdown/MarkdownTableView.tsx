/*
 * Shows every row of a table on a screen of its own, with a horizontal ScrollView inside a
 * vertical one. The names from the route params go into a new MarkdownContext, from which the
 * cells look up their mentions and hashtags.
 */
import { useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import type { ScreenProps } from '@/navigation/types';
import { useColors } from '@/theme';

import { MarkdownContext, type MarkdownContextValue } from './MarkdownContext';
import type { Cell } from './parse';
import { CELL_WIDTH, TableRows } from './TableRows';

export type TableParams = Pick<MarkdownContextValue, 'mentions' | 'channels'> & { rows: Cell[][] };

/** A whole table, to be scrolled both ways. */
export function MarkdownTableView({ route }: ScreenProps<'MarkdownTableView'>) {
  const { backgroundColor, codeBackground } = useColors();
  const { rows, mentions, channels } = route.params;
  // A new object on each render would make all readers of the context render again.
  const names = useMemo(() => ({ mentions, channels }), [mentions, channels]);
  // The 2 added to the width makes room for the border of 1 on either side: two columns give 202.
  return (
    <ScrollView style={{ backgroundColor }} contentContainerStyle={styles.content}>
      <ScrollView horizontal contentContainerStyle={styles.content}>
        <View
          style={[
            styles.table,
            { width: (rows[0]?.length ?? 0) * CELL_WIDTH + 2, borderColor: codeBackground },
          ]}
          testID="markdown-table-view"
        >
          <MarkdownContext value={names}>
            <TableRows rows={rows} />
          </MarkdownContext>
        </View>
      </ScrollView>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  table: { margin: 15, borderWidth: 1, alignSelf: 'flex-start' },
});
