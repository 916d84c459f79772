/*
 * Searches one room's messages for the text typed and lists what is found. Each change of the
 * trimmed text makes a new loader, which the paging hook holds back for the pause set below. An
 * empty field has no loader, so nothing is asked for and no notice about missing results appears.
 * The keyboard's search key calls begin while the pages are loading and reload otherwise.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import i18n from '@/i18n';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import type { LoadPage } from '@/screens/shared/pages';
import { usePages } from '@/screens/shared/usePages';
import { getContext, type ServerContext } from '@/sync/context';
import { findMessages } from '@/sync/messages';
import { showMessage } from '@/sync/rooms/openScreens';
import { useColors } from '@/theme';
import { FormTextInput } from '@/ui/FormTextInput';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { type Listed, toListed } from './kinds';
import { ListedMessages } from './ListedMessages';
import { useListHost } from './useListHost';

/** One answer has all there is; asked for when the user has stopped typing. */
const PAGE = { size: Infinity, pause: 1000 };

/**
 * Ignores the offset, as a single answer holds everything. The total is the number of items found,
 * so 7 matches give 7 of 7 and leave no further page to ask for.
 */
const search =
  (context: ServerContext, rid: string, text: string): LoadPage<Listed> =>
  async () => {
    const items = toListed(await findMessages(context, rid, text));
    return { items, total: items.length };
  };

/** Finds messages of one room by what they say. */
export function SearchMessagesView({ route }: ScreenProps<'SearchMessagesView'>) {
  const { rid } = route.params;
  const { roomBackground, backgroundColor, separatorColor } = useColors();
  const [context] = useState(getContext);
  const [typed, setTyped] = useState('');
  // Spaces at the ends don't count: typing a space after "tea" leaves the text the same, and with
  // it the loader, so no new search begins. A field with nothing but spaces is treated as empty.
  const text = typed.trim();
  const pages = usePages(
    useMemo(() => (context && text ? search(context, rid, text) : undefined), [context, rid, text]),
    PAGE,
  );
  const host = useListHost({
    // The rows are messages themselves, so the id leads straight to the place in the room, without
    // the lookup that files need. The press doesn't wait for the opening, so a failure is caught
    // here and shown.
    open: ({ id }) => context && void showMessage(context, rid, id).catch(showFailure),
  });

  return (
    <ThemedSafeAreaView style={{ backgroundColor: roomBackground }} testID="search-messages-view">
      <ThemedStatusBar />
      <View style={[styles.field, { backgroundColor, borderColor: separatorColor }]}>
        <FormTextInput
          autoFocus
          iconRight="search"
          placeholder={i18n.t('Search_Messages')}
          returnKeyType="search"
          onChangeText={setTyped}
          onSubmitEditing={pages.isLoading ? pages.begin : pages.reload}
          containerStyle={styles.input}
          testID="search-message-view-input"
        />
      </View>
      <ListedMessages
        pages={pages}
        host={host}
        empty={text ? <Notice icon="search" title={i18n.t('No_results_found')} /> : <></>}
      />
    </ThemedSafeAreaView>
  );
}

const styles = StyleSheet.create({
  field: { padding: 16, borderBottomWidth: StyleSheet.hairlineWidth },
  input: { marginTop: 0 },
});
