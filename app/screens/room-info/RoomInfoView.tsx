/*
 * Picks the card for a conversation by its type and passes it all the props of the screen. Type
 * 'd' gets PersonInfo, 'l' gets ConversationInfo, and anything else, a missing type included, gets
 * RoomInfo. The header title is chosen by the same test for a person.
 */
import { useLayoutEffect } from 'react';

import i18n from '@/i18n';
import type { ScreenProps } from '@/navigation/types';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { ConversationInfo } from './card/ConversationInfo';
import { PersonInfo } from './card/PersonInfo';
import { RoomInfo } from './card/RoomInfo';

/** Who or what a conversation is. */
export function RoomInfoView(props: ScreenProps<'RoomInfoView'>) {
  const { navigation, route } = props;
  const { t, room } = route.params;
  // The type given in the parameters wins; the room's own is used only when that one is missing.
  const type = t ?? room?.t;
  const isPerson = type === 'd';
  const Info = isPerson ? PersonInfo : type === 'l' ? ConversationInfo : RoomInfo;
  // A layout effect sets the title before the screen is painted, so no other title flashes up
  // first.
  useLayoutEffect(() => {
    navigation.setOptions({ title: i18n.t(isPerson ? 'User_Info' : 'Room_Info') });
  }, [navigation, isPerson]);
  return (
    <ThemedSafeAreaView testID="room-info-view">
      <ThemedStatusBar />
      <Info {...props} />
    </ThemedSafeAreaView>
  );
}
