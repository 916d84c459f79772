/*
 * Draws a table within a message as a window of at most 300 in height, and on a press hands all
 * its rows to the MarkdownTableView screen. The ScrollView has its scrolling turned off and serves
 * to clip: the rows keep their full width inside it. Mentions and channels travel with the rows as
 * params, because that screen builds its own markdown context from them.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import { NavigationService } from '@/navigation/NavigationService';
import { sharedStyles } from '@/ui/sharedStyles';

import { useBubbleColors } from '../bubbleColors';
import { MessagePartTouchable } from '../MessagePartTouchable';
import { useMarkdown } from './MarkdownContext';
import type { Cell } from './parse';
import { CELL_WIDTH, TableRows } from './TableRows';

/** As much of a table as a message has room for. A press shows all of it. */
export function MarkdownTable({ rows }: { rows: Cell[][] }) {
  const { bubbleAuxiliary, codeBackground } = useBubbleColors();
  const { mentions, channels } = useMarkdown();
  // The first row sets the width for all: three cells give 3 * 100 = 300, and a table without rows
  // gives 0.
  const width = (rows[0]?.length ?? 0) * CELL_WIDTH;
  return (
    <MessagePartTouchable
      onPress={() => NavigationService.navigate('MarkdownTableView', { rows, mentions, channels })}
      style={styles.table}
      testID="markdown-table"
    >
      <ScrollView
        horizontal
        scrollEnabled={false}
        showsHorizontalScrollIndicator={false}
        style={[styles.window, { maxWidth: width, borderColor: codeBackground }]}
      >
        <View style={{ width }}>
          <TableRows rows={rows} />
        </View>
      </ScrollView>
      <Text style={[sharedStyles.textRegular, styles.caption, { color: bubbleAuxiliary }]}>
        {i18n.t('Full_table')}
      </Text>
    </MessagePartTouchable>
  );
}

const styles = StyleSheet.create({
  table: { maxWidth: '100%', gap: 4 },
  window: { flexGrow: 0, maxHeight: 300, borderWidth: 1, borderRadius: 4 },
  caption: { fontSize: 16, lineHeight: 24, fontStyle: 'italic' },
});
