import type { StackNavigationOptions, StackScreenProps } from '@react-navigation/stack';
import { useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { useColors } from '@/theme';
import * as HeaderButton from '@/ui/HeaderButton';

import { MarkdownContext, type MarkdownContextValue } from './MarkdownContext';
import type { Cell } from './parse';
import { CELL_WIDTH, TableRows } from './TableRows';

type Params = Pick<MarkdownContextValue, 'mentions' | 'channels'> & { rows: Cell[][] };

type Props = StackScreenProps<{ MarkdownTableView: Params }>;

export const tableOptions = ({
  navigation,
  isMasterDetail = false,
}: Props & { isMasterDetail?: boolean }): StackNavigationOptions => ({
  title: i18n.t('Table'),
  ...(isMasterDetail && { headerLeft: () => <HeaderButton.CloseModal navigation={navigation} /> }),
});

/** A whole table, to be scrolled both ways. */
export function MarkdownTableView({ route }: Props) {
  const { backgroundColor, codeBackground } = useColors();
  const { rows, mentions, channels } = route.params;
  const names = useMemo(() => ({ mentions, channels }), [mentions, channels]);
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
