/*
 * Draws one message and draws it again when its data changes. The outer component subscribes to
 * the records; the inner one reads the message, its author and the host, and gathers the answers
 * in one `facts` object for the layout. What a user can do with the message goes down another way,
 * through `MessageContext`, so that parts deep inside the row reach it without passing it along.
 */
import { memo } from 'react';

import { useRecord } from '@/database';
import { isUnreadable } from '@/lib/e2e';
import { MessageStatus } from '@/lib/messageStatus';
import { useToday } from '@/lib/useToday';
import { usePerson } from '@/screens/shared/usePerson';
import { RowBoundary } from '@/ui/RowBoundary';

import { readBlocks } from './blocks/readBlocks';
import { opensThread, startsGroup } from './grouping';
import { MessageContext, type RowMessage } from './MessageContext';
import type { MessageHost } from './MessageHost';
import { isTold } from './parts/LinkPreviews';
import { readText } from './readText';
import { MessageLayout } from './row/MessageLayout';
import type { RowFacts } from './row/types';
import { useAttachments } from './row/useAttachments';
import { useRowContext } from './row/useRowContext';
import { SYSTEM_MESSAGES } from './systemMessages';

export type MessageRowProps = {
  item: RowMessage;
  /** The message above; absent for the oldest one, and where messages stand out of their place. */
  previousItem?: RowMessage;
  host: MessageHost;
  /** Something stands between this message and the one above. */
  isSetApart?: boolean;
  /** The target of a jump. */
  highlighted?: boolean;
};

/** One message in a list of messages. It follows its record by itself. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  useRecord(props.item);
  // A hook can't be skipped, so a row with nothing above it follows its own record twice. The
  // message above matters because the header and the naming of a thread depend on both.
  useRecord(props.previousItem ?? props.item);
  return (
    <RowBoundary>
      <Row {...props} />
    </RowBoundary>
  );
});

function Row({
  item: message,
  previousItem: previous,
  host,
  isSetApart = false,
  highlighted = false,
}: MessageRowProps) {
  useToday();
  const { context, isIgnored } = useRowContext(message, host);
  const attachments = useAttachments(message);
  const author = usePerson(message.u);

  const tmid = 'tmid' in message ? message.tmid : undefined;
  // In a thread's own list, replies are drawn as ordinary messages.
  const isReply = Boolean(tmid) && !host.isThreadRoom;
  const text = readText(message, host);
  // What counts is the blocks that can be read: a single block of type `later` has length 1 but
  // leaves this false.
  const hasBlocks = Boolean(message.blocks?.length) && readBlocks(message.blocks, 'message').length > 0;
  const isInfo = SYSTEM_MESSAGES.includes(message.t ?? '');
  // Only the truth of this value is used; it can also be a number or an id. Links that `isTold`
  // turns down don't count, so a message with nothing else is marked as unshown.
  const hasParts = hasBlocks || attachments?.length || message.urls?.some(isTold) || message.drid;
  const isDrawn = isInfo || Boolean(text || hasParts);
  const facts: RowFacts = {
    message,
    author,
    text,
    hasBlocks,
    attachments,
    isOwn: message.u?._id === host.user.id,
    isHeader: isSetApart || startsGroup(message, previous, host),
    isInfo,
    isUnshown: !isDrawn,
    isEncrypted: isUnreadable(message),
    isIgnored,
    isReply,
    isThreadNamed: isReply && opensThread(message, previous),
    isPending: message.status === MessageStatus.TEMP,
    hasFailed: message.status === MessageStatus.ERROR,
  };

  return (
    <MessageContext value={context}>
      <MessageLayout facts={facts} host={host} highlighted={highlighted} />
    </MessageContext>
  );
}
