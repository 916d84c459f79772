/*
 * Opens a sheet for a message, with quick reactions on top and its options below. Permissions and
 * emojis are fetched side by side, then joined with the store's state and the host's fields into
 * one situation, which stays fixed while the sheet is open. A press hands that situation to the
 * option's action, after a confirmation where the option has a question. The context is taken once
 * at the start and must still be current when the sheet is about to show.
 */
import { useCallback, useRef } from 'react';

import i18n from '@/i18n';
import { showConfirmationAlert } from '@/lib/alert';
import { events, logError, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { useLatest } from '@/lib/useLatest';
import type { RowMessage } from '@/screens/message/MessageContext';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';
import { hasPermission } from '@/sync/catalogues/permissions';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';
import { isPrivateAnswer } from '@/sync/messages';
import { useActionSheet } from '@/ui/ActionSheet';

import type { EmojiChoice } from '../EmojiPicker';
import { findMessageOptions } from './options';
import { loadQuickReactions } from './quickEmojis';
import { HEADER_HEIGHT, QuickReactions } from './QuickReactions';
import { type ActionHost, findMarks, type Granted, PERMISSIONS, type Situation } from './situation';

type Option = ReturnType<typeof findMessageOptions>[number];
type Host = ActionHost & Pick<Situation, 'room' | 'tmid' | 'isReadOnly' | 'isPreview'>;

async function findGranted(context: ServerContext, rid: string): Promise<Granted> {
  const { permissions } = store.getState();
  const answers = await hasPermission(
    context,
    PERMISSIONS.map((id) => permissions[id]),
    rid,
  );
  return Object.fromEntries(PERMISSIONS.map((id, index) => [id, answers[index]]));
}

async function run(context: ServerContext, option: Option, situation: Situation, host: ActionHost) {
  const { event, failureEvent, act } = option;
  // Logged before the action, so it counts even if that fails; failureEvent then follows.
  if (event) logEvent(event(situation));
  try {
    await act(context, situation, host);
  } catch (error) {
    if (failureEvent) logEvent(failureEvent);
    showFailure(error);
  }
}

/** Answers what opens the sheet with all that can be done with a message. It stays the same function. */
export function useMessageActions(host: Host): (message: RowMessage) => void {
  const { showActionSheet, hideActionSheet } = useActionSheet();
  // What the last lookup found, to fall back on when a later one fails. Before the first success
  // it is empty, and nothing counts as granted.
  const granted = useRef<Granted>({});
  const latestRef = useLatest(host);

  return useCallback(
    async (message: RowMessage) => {
      logEvent(events.ROOM_SHOW_MSG_ACTIONS);
      const context = getContext();
      if (!context) return;
      // Each failure is turned into a value here, so neither keeps the sheet from opening. If the
      // frequent emojis can't be read, the usual ones are missing too, as both come from one call.
      const [found, emojis] = await Promise.all([
        findGranted(context, latestRef.current.room.rid ?? '').catch(() => granted.current),
        loadQuickReactions(context).catch((error): EmojiChoice[] => {
          logError(error);
          return [];
        }),
      ]);
      if (!isCurrent(context)) return;
      granted.current = found;

      // Read after the wait, so that the sheet fits the room and thread the host has now.
      const { room, tmid, isReadOnly, isPreview } = latestRef.current;
      const state = store.getState();
      const situation: Situation = {
        message,
        marks: findMarks(message, room),
        room,
        tmid,
        isReadOnly,
        isPreview,
        user: getUserSelector(state),
        settings: state.settings,
        granted: found,
      };
      const react = (emoji?: string) => {
        logEvent(events.ROOM_MSG_ACTION_REACTION);
        // Without an emoji the press came from the button for all others, and the host lets the
        // user choose.
        if (emoji) latestRef.current.onReactionPress(emoji, message.id);
        else latestRef.current.reactionInit(message);
        hideActionSheet();
      };
      // A private answer takes no reactions, nor does a room that is read only, unless it has
      // reactWhenReadOnly.
      showActionSheet({
        headerHeight: HEADER_HEIGHT,
        customHeader:
          isPrivateAnswer(message) || (isReadOnly && !room.reactWhenReadOnly) ? null : (
            <QuickReactions emojis={emojis} onReaction={react} />
          ),
        options: findMessageOptions(situation).map((option) => ({
          title: i18n.t(option.title(situation)),
          icon: option.icon(situation),
          danger: option.danger,
          onPress: () => {
            // The situation is the one the title was made from, so the press does what was read,
            // even if the message has been starred or pinned since. Only the host is looked up at
            // the press.
            const act = () => void run(context, option, situation, latestRef.current);
            if (!option.question) return act();
            showConfirmationAlert({
              message: i18n.t(option.question),
              confirmationText: i18n.t(option.title(situation)),
              onPress: act,
            });
          },
        })),
      });
    },
    [latestRef, showActionSheet, hideActionSheet],
  );
}
