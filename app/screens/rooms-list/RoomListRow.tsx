import { memo } from 'react';

import { useAppSelector } from '@/store';
import { getRoomInFront } from '@/store/selectors';

import { offerActions } from './offerActions';
import { openRoom } from './openRoom';
import { type RoomItem, RoomsListItem } from './RoomsListItem';

export const RoomListRow = memo(function RoomListRow({ item }: { item: RoomItem }) {
  const showLastMessage = useAppSelector(({ settings }) => Boolean(settings.Store_Last_Message));
  const isFocused = useAppSelector(
    (state) => state.app.isMasterDetail && getRoomInFront(state)?.rid === item.rid,
  );
  return (
    <RoomsListItem
      item={item}
      onPress={openRoom}
      showLastMessage={showLastMessage}
      isFocused={isFocused}
      offer={offerActions}
    />
  );
});
