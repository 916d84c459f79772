import type { ParamListBase } from '@react-navigation/native';
import type { StackScreenProps } from '@react-navigation/stack';
import { useState } from 'react';

import type { RoomParams } from '@/sync/rooms/goRoom';
import { useColors } from '@/theme';
import { getContext } from '@/sync/context';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { EmptyRoom } from './list/EmptyRoom';
import { OpenRoom } from './OpenRoom';

export { roomHeaderOptions as roomOptions } from './RoomHeader';

type Props = StackScreenProps<ParamListBase & { RoomView: RoomParams | undefined }, 'RoomView'>;

/** The screen of one room, or of one thread in it. Another one starts it afresh. */
export function RoomView({ route, navigation }: Props) {
  const { roomBackground } = useColors();
  const [context] = useState(getContext);
  const { rid, tmid } = route.params ?? {};
  return (
    <ThemedSafeAreaView testID="room-view" style={{ backgroundColor: roomBackground }}>
      <ThemedStatusBar />
      {rid && context ? (
        <OpenRoom
          key={JSON.stringify([rid, tmid])}
          context={context}
          params={{ ...route.params, rid }}
          push={(params) => navigation.push('RoomView', params)}
        />
      ) : (
        <EmptyRoom isOpen={false} />
      )}
    </ThemedSafeAreaView>
  );
}
