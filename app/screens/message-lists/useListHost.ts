/*
 * Builds the host that message rows need when they are listed outside their room. The user, the
 * server's address and the time format come from the store, and the screen supplies what opening
 * and a long press do. The result is memoised, so rows get the same host until one of these
 * changes.
 */
import { useMemo } from 'react';
import { shallowEqual } from 'react-redux';

import { NavigationService } from '@/navigation/NavigationService';
import type { RowMessage } from '@/screens/message/MessageContext';
import type { MessageHost } from '@/screens/message/MessageHost';
import { openRoomInfo } from '@/screens/room/openRoomInfo';
import { type RootState, useAppSelector } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { useOnePress } from '@/ui/useOnePress';

const selectUser = (state: RootState) => {
  const { id, username, token, name } = getUserSelector(state);
  return { id, username, token, name };
};

type Acts = Pick<MessageHost, 'onLongPress' | 'findMessageId'> & { open: (message: RowMessage) => void };

/** What rows can do that stand outside their room: above all lead there. */
export function useListHost({ open, onLongPress, findMessageId }: Acts): MessageHost {
  // The selector makes a new object each time it runs. Comparing by fields keeps the old one,
  // without which the memo below would be renewed needlessly.
  const user = useAppSelector(selectUser, shallowEqual);
  const baseUrl = useAppSelector(({ server }) => server.server);
  const format = useAppSelector(({ settings }) => settings.Message_TimeAndDateFormat as string | undefined);
  const openOnce = useOnePress(open);

  return useMemo(
    () => ({
      user,
      baseUrl,
      timeFormat: format || 'LLL',
      isThreadRoom: true,
      onPress: openOnce,
      // The link is left aside: a jump opens the message that it was asked from, just as a press
      // does.
      jumpToMessage: (_link, message) => openOnce(message),
      onLongPress,
      findMessageId,
      navToRoomInfo: openRoomInfo,
      showAttachment: (attachment) => NavigationService.navigate('AttachmentView', { attachment }),
    }),
    [user, baseUrl, format, openOnce, onLongPress, findMessageId],
  );
}
