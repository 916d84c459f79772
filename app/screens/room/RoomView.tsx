import { HeaderBackButton } from '@react-navigation/elements';
import type { ParamListBase } from '@react-navigation/native';
import type { StackNavigationOptions, StackScreenProps } from '@react-navigation/stack';
import { useEffect } from 'react';

import type { RoomParams } from '@/shell/navigation/goRoom';
import { NavigationService } from '@/shell/navigation/NavigationService';
import { useAppDispatch } from '@/shell/store';
import { subscribeRoom, unsubscribeRoom } from '@/shell/store/actions/room';
import { useColors } from '@/shell/theme';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

type Props = StackScreenProps<ParamListBase & { RoomView: RoomParams | undefined }, 'RoomView'>;

export const roomOptions = ({ navigation, route }: Props): StackNavigationOptions => {
  const { rid, name, backKey } = route.params ?? {};
  return {
    title: name,
    // Beside the rooms list the screen stands empty until a room is chosen.
    headerShown: Boolean(rid),
    ...(backKey && {
      headerLeft: (props) => (
        <HeaderBackButton
          {...props}
          onPress={() => {
            navigation.goBack();
            NavigationService.navigate(backKey);
          }}
        />
      ),
    }),
  };
};

/** The screen of one room. */
export function RoomView({ route }: Props) {
  const { backgroundColor } = useColors();
  const { rid } = route.params ?? {};
  return (
    <ThemedSafeAreaView testID="room-view" style={{ backgroundColor }}>
      <ThemedStatusBar />
      {rid ? <OpenRoom key={rid} rid={rid} /> : null}
    </ThemedSafeAreaView>
  );
}

/** Belongs to one room: another one starts it afresh. */
function OpenRoom({ rid }: { rid: string }) {
  const dispatch = useAppDispatch();

  useEffect(() => {
    dispatch(subscribeRoom(rid));
    return () => {
      dispatch(unsubscribeRoom(rid));
    };
  }, [dispatch, rid]);

  return null;
}
