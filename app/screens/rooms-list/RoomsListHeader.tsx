import { StyleSheet, Text, View } from 'react-native';

import { useAppDispatch, useAppSelector } from '@/store';
import { setSearch } from '@/store/actions/rooms';
import { useColors } from '@/theme';
import { SearchHeader } from '@/ui/SearchHeader';
import { sharedStyles } from '@/ui/sharedStyles';

/** The title, or the search field in its place. */
export function RoomsListHeader() {
  const { headerTitleColor } = useColors();
  const dispatch = useAppDispatch();
  const isSearching = useAppSelector((state) => state.rooms.showSearchHeader);

  return (
    <View style={styles.slot}>
      {isSearching ? (
        <SearchHeader
          placeholder="请输入名字或Halvora号搜索对话"
          // Small enough for all of it to be seen.
          fontSize={14}
          onChangeText={(text) => dispatch(setSearch(text.trim()))}
          testID="rooms-list-view-search-input"
        />
      ) : (
        <Text
          accessibilityRole="header"
          numberOfLines={1}
          style={[sharedStyles.tabTitle, styles.title, { color: headerTitleColor }]}
        >
          消息
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  slot: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
});
