/*
 * Builds the context value through which a message's parts act, by binding the list's callbacks to
 * this one message. It also decides whether the message is hidden because its author is ignored,
 * and keeps the state that reveals it. Callbacks that the host lacks stay undefined, so a part can
 * tell that an action isn't on offer.
 */
import { useMemo, useState } from 'react';
import { Keyboard } from 'react-native';

import { isUnreadable } from '@/lib/e2e';
import { MessageStatus } from '@/lib/messageStatus';
import { openLink } from '@/navigation/openLink';
import { useTheme } from '@/theme';
import { useOnePress } from '@/ui/useOnePress';

import { encodeAddress } from '../markdown/parse';
import type { MessageContextValue, RowMessage } from '../MessageContext';
import type { MessageHost } from '../MessageHost';
import { isFromIgnored } from '../readText';
import { SYSTEM_MESSAGES } from '../systemMessages';

/** A second press within this time counts with the first one. */
const ONE_PRESS = 300;

/**
 * A message without a type is looked up as an empty string, which is no system type, so it passes
 * this first test.
 */
const canBeActedOn = (message: RowMessage) =>
  !SYSTEM_MESSAGES.includes(message.t ?? '') &&
  !isUnreadable(message) &&
  message.status !== MessageStatus.ERROR;

/** Turns what the list does for messages into what this message's parts can ask for. */
export function useRowContext(message: RowMessage, host: MessageHost) {
  const { theme } = useTheme();
  // Holds the id and not a flag, so a row that is handed another message doesn't show that one as
  // revealed.
  const [revealed, setRevealed] = useState<string>();
  const isIgnored = revealed !== message.id && isFromIgnored(message, host);

  // The order matters: an ignored message is only revealed by the first press, then the host's own
  // handler takes over, and only without one does the press close the keyboard and lead to the
  // thread.
  const onPress = useOnePress(() => {
    if (isIgnored) return setRevealed(message.id);
    if (host.onPress) return host.onPress(message);
    Keyboard.dismiss();
    const isInThread = message.tlm || ('tmid' in message && message.tmid);
    if (isInThread && !host.isThreadRoom) host.onThreadPress?.(message);
  }, ONE_PRESS);

  const { replies } = message;
  const threadBadgeColor = host.findThreadBadgeColor?.(message.id);
  // A failed message loses its long press through this, but keeps the error press below, which
  // doesn't depend on it.
  const isActive = canBeActedOn(message) && !host.archived;

  // Memoized so that the parts reading the context aren't drawn again with each render of the row.
  const context = useMemo<MessageContextValue>(() => {
    const act = (callback?: (message: RowMessage) => void) => callback && (() => callback(message));
    const { onReactionPress } = host;
    const jumpToMessage = host.jumpToMessage && ((url: string) => host.jumpToMessage!(url, message));
    return {
      findMessageId: async () => host.findMessageId?.(message) ?? message.id,
      user: host.user,
      baseUrl: host.baseUrl,
      navToRoomInfo: host.navToRoomInfo,
      toggleFollowThread: host.toggleFollowThread,
      onEncryptedPress: host.onEncryptedPress,
      callJitsi: host.callJitsi,
      jumpToMessage,
      threadBadgeColor,
      replies,
      onPress: host.archived ? undefined : onPress,
      onLongPress: isActive ? act(host.onLongPress) : undefined,
      onErrorPress: act(host.onErrorPress),
      reactionInit: act(host.reactionInit),
      onReactionPress: onReactionPress && ((emoji) => onReactionPress(emoji, message.id)),
      onReactionLongPress: act(host.onReactionLongPress),
      onDiscussionPress: act(host.onDiscussionPress),
      replyBroadcast: act(host.replyBroadcast),
      onLinkPress: (url) => {
        // The pressed address arrives encoded, so the quote's link is encoded too before they are
        // compared.
        const isQuoted = message.attachments?.some(
          ({ message_link }) => message_link && encodeAddress(message_link) === url,
        );
        if (isQuoted && jumpToMessage) jumpToMessage(url);
        else void openLink(url, theme);
      },
    };
  }, [message, host, theme, replies, threadBadgeColor, isActive, onPress]);

  return { context, isIgnored };
}
