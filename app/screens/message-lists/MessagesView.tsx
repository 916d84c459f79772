/*
 * Shows one of several lists of a room's messages, chosen by the name in the route. The entry in
 * KINDS supplies what differs: the loader, the texts and icon, and, for some kinds, a removal or a
 * way to find the message behind a row. Pressing a row first settles which message it stands for
 * and then goes there. A long press offers the removal, where the kind has one.
 */
import { useCallback, useMemo, useState } from 'react';

import i18n from '@/i18n';
import { showFailure } from '@/lib/showFailure';
import type { ScreenProps } from '@/navigation/types';
import { Failure } from '@/platform/failure';
import type { RowMessage } from '@/screens/message/MessageContext';
import { usePages } from '@/screens/shared/usePages';
import { getContext } from '@/sync/context';
import { showMessage } from '@/sync/rooms/openScreens';
import { watchScreen } from '@/sync/watchScreen';
import { useColors } from '@/theme';
import { useActionSheet } from '@/ui/ActionSheet';
import { Notice } from '@/ui/Notice';
import { ThemedSafeAreaView } from '@/ui/ThemedSafeAreaView';
import { ThemedStatusBar } from '@/ui/ThemedStatusBar';

import { type Kind, KINDS } from './kinds';
import { ListedMessages } from './ListedMessages';
import { useListHost } from './useListHost';

const PAGE = { size: 50 };

/** A room's files, or its messages that carry a mark. */
export function MessagesView({ navigation, route }: ScreenProps<'MessagesView'>) {
  const { rid, name } = route.params;
  const { roomBackground } = useColors();
  const { showActionSheet } = useActionSheet();
  // Kept for the life of the screen; without a context there is no loader, and pressing a row does
  // nothing.
  const [context] = useState(getContext);
  const { load, empty, icon, testID, removal, findMessageId: find }: Kind = KINDS[name];
  const pages = usePages(
    useMemo(() => context && load(context, rid), [context, load, rid]),
    PAGE,
  );

  const findMessageId = useCallback(
    async ({ id }: RowMessage) => {
      // Where the kind has no lookup, the row's id is the message's own. A file's row carries the
      // id of the file, so the server is asked for its message, and finding none counts as a
      // failure.
      const messageId = context && find ? await find(context, rid, id) : id;
      if (!messageId) throw new Failure('Message_gone');
      return messageId;
    },
    [context, find, rid],
  );

  const open = async (row: RowMessage) => {
    if (!context) return;
    // Begun before the lookup, which can take a while: if the screen is no longer awaited by then,
    // the user isn't taken to the message.
    const isAwaited = watchScreen();
    try {
      const messageId = await findMessageId(row);
      if (isAwaited()) await showMessage(context, rid, messageId);
    } catch (error) {
      showFailure(error);
    }
  };

  // Taken out by itself, so that the callback below depends on this function and not on the whole
  // pages object.
  const { change } = pages;
  const offerRemoval = useCallback(
    ({ id }: RowMessage) => {
      if (!context || !removal) return;
      const remove = async () => {
        try {
          await removal.remove(context, id);
          // The row goes only after the server has agreed. If the call fails, the list stays as it
          // was.
          change((items) => items.filter(({ _id }) => _id !== id));
        } catch (error) {
          showFailure(error);
        }
      };
      showActionSheet({
        options: [{ title: i18n.t(removal.title), icon: removal.icon, onPress: () => void remove() }],
        hasCancel: true,
      });
    },
    [context, removal, change, showActionSheet],
  );
  // Kinds without a removal hand over undefined, so their rows have no long press.
  const host = useListHost({ open, onLongPress: removal && offerRemoval, findMessageId });

  return (
    <ThemedSafeAreaView style={{ backgroundColor: roomBackground }} testID={testID}>
      <ThemedStatusBar />
      <ListedMessages pages={pages} host={host} empty={<Notice icon={icon} title={i18n.t(empty)} />} />
    </ThemedSafeAreaView>
  );
}
