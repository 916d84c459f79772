import { StyleSheet } from 'react-native';

/** Height of a row at the normal text size. */
export const BASE_HEIGHT = 46;
export const ICON_SIZE = 20;
export const PADDING_HORIZONTAL = 12;

export const styles = StyleSheet.create({
  // `LegendList` hands it to the browser as it is, which knows no `paddingVertical`.
  contentContainerStyleFlatList: { paddingTop: 32, paddingBottom: 32 },
});
