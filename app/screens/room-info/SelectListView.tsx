/*
 * Shows rooms to tick, or to pick one of, and hands the chosen ids to the `nextAction` from the
 * route's parameters. The shown options come from the search hook, which starts with the items
 * handed over, while the selection is kept apart as a list of ids. The button that goes on lives
 * in the navigation header, so the screen has to set it there again when the selection or the
 * waiting changes. A spinner takes its place while `nextAction` runs or the store lists the room
 * under `ending`.
 */
import { useLayoutEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { useAppSelector } from '@/store';
import { useColors } from '@/theme';
import { animateNextTransition } from '@/ui/animateNextTransition';
import * as HeaderButton from '@/ui/HeaderButton';
import * as List from '@/ui/List';
import { LoadingIndicator } from '@/ui/LoadingIndicator';
import { Notice } from '@/ui/Notice';
import { useOptionSearch } from '@/ui/PickerView/useOptionSearch';
import { RadioButton } from '@/ui/RadioButton';
import { scrollPersistTaps } from '@/ui/scrollPersistTaps';
import { SearchBox } from '@/ui/SearchBox';
import { sharedStyles } from '@/ui/sharedStyles';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import type { SelectListItem } from './types';

const NO_ITEMS: SelectListItem[] = [];

/** Rooms to choose from, several or one; the calling screen hands them over and goes on with the choice. */
export function SelectListView({ navigation, route }: ScreenProps<'SelectListView'>) {
  const { rid = '', title, name, infoText, nextAction, showAlert, isRadio = false, onSearch } = route.params;
  const colors = useColors();
  // What stands to choose doesn't change under the user's hands.
  const [initial] = useState(route.params.data ?? NO_ITEMS);
  const { options, onChangeText } = useOptionSearch(initial, onSearch);
  // Ids in the order they were pressed. They may belong to items that the present options don't
  // show, so a choice outlives a search.
  const [selected, setSelected] = useState<string[]>([]);

  const [isWaiting, setWaiting] = useState(false);
  // `nextAction` may return before the work is over, as when leaving a team only dispatches an
  // action. This entry in the store then keeps the spinner up.
  const isRemoving = useAppSelector((state) => rid in state.room.ending);
  const isBusy = isWaiting || isRemoving;

  // `goOn` closes over `selected`, so the selection has to be among the dependencies; otherwise
  // the button would hand over an earlier choice.
  useLayoutEffect(() => {
    const goOn = async () => {
      setWaiting(true);
      try {
        await nextAction(selected);
      } finally {
        // The button comes back also when `nextAction` throws, so the user can try again with the
        // same selection.
        setWaiting(false);
      }
    };
    navigation.setOptions({
      title: name || i18n.t(title),
      headerRight: () => (
        <HeaderButton.Container>
          {isBusy ? (
            <LoadingIndicator />
          ) : (
            <HeaderButton.Item title={i18n.t('Next')} onPress={goOn} testID="select-list-view-submit" />
          )}
        </HeaderButton.Container>
      ),
    });
  }, [navigation, title, name, nextAction, selected, isBusy]);

  const toggle = (rid: string) => {
    animateNextTransition();
    // A radio choice is replaced and can't be emptied by a second press. Otherwise a press
    // switches: with r1 and r2 chosen, r1 leaves r2, and r1 again gives r2, r1.
    if (isRadio) setSelected([rid]);
    else setSelected((last) => (last.includes(rid) ? last.filter((each) => each !== rid) : [...last, rid]));
  };

  // The search box goes before `infoText`: with both given, only the box shows.
  const header = onSearch ? (
    <SearchBox onChangeText={onChangeText} placeholder={i18n.t('Search')} testID="select-list-view-search" />
  ) : infoText ? (
    <Text style={[sharedStyles.textRegular, styles.info, { color: colors.bodyText }]}>
      {i18n.t(infoText)}
    </Text>
  ) : null;

  // `extraData` has the list draw its rows again when only the selection changes, as `data` is
  // then still the same array. An item with `alert` calls `showAlert`, if there is one, instead of
  // `toggle`, and so doesn't get into the selection.
  return (
    <ThemedSafeAreaView testID="select-list-view">
      <ThemedStatusBar />
      <FlatList
        data={options}
        extraData={selected}
        keyExtractor={({ rid }) => rid}
        renderItem={({ item }) => (
          <Item
            item={item}
            isRadio={isRadio}
            isSelected={selected.includes(item.rid)}
            onPress={() => (item.alert ? showAlert?.() : toggle(item.rid))}
          />
        )}
        ItemSeparatorComponent={List.Separator}
        ListHeaderComponent={
          <>
            {header}
            {options.length ? <List.Separator /> : null}
          </>
        }
        ListFooterComponent={options.length ? List.Separator : null}
        ListEmptyComponent={onSearch ? NothingFound : null}
        {...scrollPersistTaps}
      />
    </ThemedSafeAreaView>
  );
}

type ItemProps = { item: SelectListItem; isRadio: boolean; isSelected: boolean; onPress: () => void };

function Item({ item, isRadio, isSelected, onPress }: ItemProps) {
  const { controlText, actionTintColor } = useColors();
  const { name, fname, t, teamMain, alert } = item;
  const kind = teamMain ? 'teams' : 'channel';
  // Type `p` gives `teams-private` or `channel-private`; otherwise a team gets `teams` and another
  // room `channel-public`. `as const` keeps the composed name a union of the two literal names
  // instead of a plain string.
  const glyph = t === 'p' ? (`${kind}-private` as const) : teamMain ? 'teams' : 'channel-public';
  return (
    <List.Item
      title={fname || name || ''}
      translateTitle={false}
      alert={alert}
      onPress={onPress}
      choice={{ role: isRadio ? 'radio' : 'checkbox', checked: isSelected }}
      left={() => <List.Icon name={glyph} color={controlText} />}
      right={() =>
        isRadio ? (
          <RadioButton
            isSelected={isSelected}
            testID={`radio-button-${isSelected ? 'selected' : 'unselected'}-${name}`}
          />
        ) : isSelected ? (
          <List.Icon name="check" color={actionTintColor} testID={`${name}-checked`} />
        ) : (
          <View testID={`${name}-unchecked`} />
        )
      }
      testID={`select-list-view-item-${name}`}
    />
  );
}

const NothingFound = () => <Notice icon="search" title={i18n.t('No_results_found')} />;

const styles = StyleSheet.create({
  info: { fontSize: 16, lineHeight: 24, margin: 16 },
});
