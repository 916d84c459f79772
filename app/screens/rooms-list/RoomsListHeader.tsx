import { StyleSheet, Text, View } from 'react-native';

import { useAppDispatch, useAppSelector } from '@/store';
import { setSearch } from '@/store/actions/rooms';
import { useColors } from '@/theme';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedTextInput } from '@/ui/ThemedTextInput';

import { endSearch } from './roomSearch';

/** A browser's field keeps the key to itself. While a word is being composed, it belongs to the input method. */
function leaveWithEscape({ nativeEvent }: { nativeEvent: { key: string; isComposing?: boolean } }) {
  if (nativeEvent.key === 'Escape' && !nativeEvent.isComposing) endSearch();
}

/** The title, or the search field in its place. */
export function RoomsListHeader() {
  const { headerTitleColor, searchboxBackground } = useColors();
  const dispatch = useAppDispatch();
  const isSearching = useAppSelector((state) => state.rooms.showSearchHeader);

  return (
    <View style={styles.slot}>
      {isSearching ? (
        <ThemedTextInput
          autoFocus
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="search"
          placeholder="请输入名字或Halvora号搜索对话"
          onChangeText={(text) => dispatch(setSearch(text.trim()))}
          onKeyPress={leaveWithEscape}
          style={[sharedStyles.textSemibold, styles.input, { backgroundColor: searchboxBackground }]}
          testID="rooms-list-view-search-input"
        />
      ) : (
        <Text
          accessibilityRole="header"
          numberOfLines={1}
          style={[sharedStyles.textSemibold, styles.title, { color: headerTitleColor }]}
        >
          消息
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  slot: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, fontSize: 20 },
  input: {
    flex: 1,
    // A browser's field has a width of its own, below which it does not shrink.
    minWidth: 0,
    marginEnd: 15,
    height: 36,
    borderRadius: 10,
    paddingHorizontal: 12,
    paddingVertical: 0,
    fontSize: 14,
  },
});
