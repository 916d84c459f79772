import { useFocusEffect } from '@react-navigation/native';
import type { StackNavigationOptions } from '@react-navigation/stack';
import { useCallback, useMemo, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';

import i18n from '@/i18n';
import { system } from '@/platform/system';
import * as HeaderButton from '@/ui/HeaderButton';
import { SearchHeader } from '@/ui/SearchHeader';

type Options = {
  navigation: { getState(): { routes: { key: string }[] }; pop(): void };
  route: { key: string };
  /** Stays the same from one drawing to the next. */
  onEnd?: () => void;
};

/** A search that takes the place of a screen's header while it is open. */
export function useHeaderSearch({ navigation, route, onEnd }: Options) {
  /** Undefined while the user doesn't search. */
  const [text, setText] = useState<string>();
  const isSearching = text !== undefined;
  const start = useCallback(() => setText(''), []);
  const end = useCallback(() => {
    Keyboard.dismiss();
    setText(undefined);
    onEnd?.();
  }, [onEnd]);

  useFocusEffect(
    useCallback(() => {
      if (!isSearching) return;
      const back = system.onBackPress(() => {
        end();
        return true;
      });
      return () => back.remove();
    }, [isSearching, end]),
  );

  // Above another screen of a sheet, the way back stands there by itself.
  const isFirst = navigation.getState().routes[0]?.key === route.key;
  const header = useMemo<StackNavigationOptions>(
    () =>
      isSearching
        ? {
            headerTitleAlign: 'left',
            headerTitleContainerStyle: styles.title,
            headerRightContainerStyle: styles.end,
            headerLeft: () => (
              <HeaderButton.Container left>
                <HeaderButton.Item iconName="close" accessibilityLabel={i18n.t('Cancel')} onPress={end} />
              </HeaderButton.Container>
            ),
            headerTitle: () => (
              <SearchHeader onChangeText={setText} testID="thread-messages-view-search-header" />
            ),
            headerRight: () => null,
          }
        : { headerLeft: isFirst ? () => <HeaderButton.CloseModal navigation={navigation} /> : undefined },
    [isSearching, end, isFirst, navigation],
  );

  return { text, setText, isSearching, start, end, header };
}

const styles = StyleSheet.create({
  // The field takes all that the buttons leave.
  title: { flexGrow: 1, flexShrink: 1, flexBasis: 0, maxWidth: '100%' },
  end: { flexGrow: 0, flexBasis: 'auto' },
});
