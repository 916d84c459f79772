import { LegendList, type LegendListProps } from '@legendapp/list/react-native';
import { StyleSheet } from 'react-native';

import * as List from '@/ui/List';
import { listPersistTaps } from '@/ui/listPersistTaps';

const Separator = () => <List.Separator />;

/** Rows with lines between them, in the list that the app's first screen has too: another one would be a further download. */
export const RowList = <Row,>(props: LegendListProps<Row>) => (
  <LegendList
    recycleItems={false}
    // What stands above the rows comes a moment later, and must push them down.
    maintainVisibleContentPosition={false}
    ItemSeparatorComponent={Separator}
    style={styles.list}
    {...listPersistTaps}
    {...props}
  />
);

const styles = StyleSheet.create({ list: { flex: 1 } });
