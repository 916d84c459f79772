/*
 * Lists the servers and makes the pressed one the share window's server before going back to the
 * room list. The current server is read from the store, where it decides which row has the check
 * mark. Pressing that row goes back without a new session.
 */
import { useRef } from 'react';

import { showFailure } from '@/lib/showFailure';
import { useAppSelector } from '@/store';
import * as List from '@/ui/List';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import type { ShareScreenProps } from './routes';
import { RowList } from './RowList';
import { ShareServerRow } from './ShareServerRow';
import { shareExtensionInit } from './shareSession';
import { useSyncedServers } from './useSyncedServers';

export function SelectServerView({ navigation }: ShareScreenProps<'SelectServerView'>) {
  const current = useAppSelector((state) => state.share.server.server);
  const servers = useSyncedServers();
  // The server pressed last, in a ref because a running select must see later presses. If A is
  // still loading when B is pressed, the end of A does not navigate; the end of B does.
  const latest = useRef<string>(undefined);

  const select = async (server: string) => {
    latest.current = server;
    try {
      // The rooms of before go with the way back: none of them can be pressed for the new server.
      if (server !== current) await shareExtensionInit(server);
      if (latest.current === server) navigation.popTo('ShareListView');
    } catch (error) {
      // After a failure the user stays on this screen and can choose again.
      showFailure(error);
    }
  };

  return (
    <ThemedSafeAreaView>
      <ThemedStatusBar />
      <RowList
        data={servers ?? []}
        extraData={current}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <ShareServerRow item={item} hasCheck={item.id === current} onPress={() => void select(item.id)} />
        )}
        ListHeaderComponent={List.Separator}
        ListFooterComponent={List.Separator}
        contentContainerStyle={List.styles.contentContainerStyleFlatList}
      />
    </ThemedSafeAreaView>
  );
}
