/*
 * Opens a sheet with the options of a message. A press first asks what the user is granted in the
 * room, then joins the message, the store's state and the host's fields into one situation, from
 * which the options, their titles and their icons are worked out. The host lies in a ref renewed
 * after each render, so the function handed out needn't change when the host does.
 */
import { useCallback, useEffect, useRef } from 'react';

import i18n from '@/i18n';
import { events, logEvent } from '@/lib/log';
import type { RowMessage } from '@/screens/message/MessageContext';
import { store } from '@/shell/store';
import { getUserSelector } from '@/shell/store/selectors';
import { hasPermission } from '@/sync/catalogues/permissions';
import { getContext, isCurrent } from '@/sync/context';
import { useActionSheet } from '@/ui/ActionSheet';

import { type ActionHost, findMessageOptions, type Granted, PERMISSIONS, type Situation } from './options';

type Host = ActionHost & Pick<Situation, 'room' | 'tmid' | 'isReadOnly'>;

async function findGranted(rid: string): Promise<Granted> {
  const context = getContext();
  if (!context) return {};
  const { permissions } = store.getState();
  const answers = await hasPermission(
    context,
    PERMISSIONS.map((id) => permissions[id]),
    rid,
  );
  // Answers and ids are paired by their index, so both must follow the order of PERMISSIONS. If
  // the context has changed during the wait, the answers are dropped.
  return isCurrent(context) ? Object.fromEntries(PERMISSIONS.map((id, index) => [id, answers[index]])) : {};
}

/** Answers what opens the sheet with all that can be done with a message. It stays the same function. */
export function useMessageActions(host: Host): (message: RowMessage) => void {
  const { showActionSheet } = useActionSheet();
  const latest = useRef(host);
  useEffect(() => {
    latest.current = host;
  });

  return useCallback(
    async (message: RowMessage) => {
      logEvent(events.ROOM_SHOW_MSG_ACTIONS);
      const granted = await findGranted(latest.current.room.rid ?? '');
      // Read anew after the wait, as the room or thread may have changed meanwhile.
      const { room, tmid, isReadOnly } = latest.current;
      const state = store.getState();
      const situation: Situation = {
        message,
        room,
        tmid,
        isReadOnly,
        user: getUserSelector(state),
        settings: state.settings,
        granted,
      };
      const options = findMessageOptions(situation);
      if (options.length === 0) return;
      showActionSheet({
        options: options.map(({ title, icon, danger, event, run }) => ({
          title: i18n.t(title(situation)),
          icon: icon(situation),
          danger,
          onPress: () => {
            logEvent(event);
            // The situation is that of the opening, the host that of the press.
            run(situation, latest.current);
          },
        })),
      });
    },
    [showActionSheet],
  );
}
