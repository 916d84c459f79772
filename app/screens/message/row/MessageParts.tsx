/*
 * Picks the parts that a message is drawn from and stacks them. Two types of message have a layout
 * of their own and return early, and the rest share one column. What is known about the message
 * comes in ready-made as facts, while the host tells what kind of list this is and supplies the
 * callbacks.
 */
import { isPrivateAnswer } from '@/sync/messages';

import { MessageBlocks } from '../blocks/MessageBlocks';
import type { MessageHost } from '../MessageHost';
import { Attachments } from '../parts/Attachments';
import { BroadcastReply } from '../parts/BroadcastReply';
import { CallButton } from '../parts/CallButton';
import { Discussion } from '../parts/Discussion';
import { LinkPreviews } from '../parts/LinkPreviews';
import { Reactions } from '../parts/Reactions';
import { ThreadStrip } from '../parts/ThreadStrip';
import { Bubble } from './Bubble';
import { InfoLine } from './InfoLine';
import type { RowFacts } from './types';

type Props = { facts: RowFacts; host: MessageHost };

/** What a message is made of, from top to bottom. Each part knows by itself whether it shows. */
export function MessageParts({ facts, host }: Props) {
  const { message, isOwn } = facts;
  if (message.t === 'discussion-created') return <Discussion message={message} />;
  // Both early returns also leave out the thread strip and the reactions.
  if (message.t === 'jitsi_call_started') {
    return (
      <>
        <InfoLine facts={facts} />
        <CallButton />
      </>
    );
  }
  // Blocks take the place of bubble, attachments and link previews together, but the thread strip
  // and the reactions follow either way.
  return (
    <>
      {facts.hasBlocks ? (
        <MessageBlocks
          blocks={message.blocks}
          id={message.id}
          blockAction={host.blockAction}
          showAttachment={host.showAttachment}
        />
      ) : (
        <>
          <Bubble facts={facts} host={host} />
          <Attachments
            attachments={facts.attachments}
            timeFormat={host.timeFormat}
            isOwn={isOwn}
            showAttachment={host.showAttachment}
          />
          <LinkPreviews urls={message.urls} />
        </>
      )}
      {!host.isThreadRoom && <ThreadStrip message={message} />}
      <Reactions reactions={message.reactions} />
      {host.broadcast && !isOwn && !isPrivateAnswer(message) && <BroadcastReply />}
    </>
  );
}
