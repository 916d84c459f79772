/*
 * Chooses how each attachment of a message is drawn, by the first address it carries. The outer
 * component checks the list and gives each entry its key, then hands the remaining props on
 * unchanged. The inner one tests for picture, sound and video in that order, so an attachment with
 * several addresses takes the first match, and whatever has none becomes a card.
 */
import { memo } from 'react';

import type { Attachment } from '@/database';
import { isDrawing } from '@/platform/harmlessType';

import { AttachedImage } from './AttachedImage';
import { AttachmentCard } from './AttachmentCard';
import { VideoMessage } from './video/VideoMessage';
import { VoiceMessage } from './voice/VoiceMessage';

type Props = {
  attachments?: Attachment[] | null;
  timeFormat?: string;
  /** The user's own message. */
  isOwn?: boolean;
  showAttachment?: (attachment: Attachment) => void;
};

/** What hangs on a message: pictures, clips, files, quoted messages. */
export const Attachments = memo(function Attachments({ attachments, ...props }: Props) {
  if (!Array.isArray(attachments)) return null;
  // A clip keeps what it knows of its file, so it belongs to one address.
  return attachments.map((attachment, index) => (
    <Attached
      key={`${index} ${attachment.audio_url ?? attachment.video_url ?? ''}`}
      attachment={attachment}
      {...props}
    />
  ));
});

function Attached({
  attachment,
  timeFormat,
  isOwn = false,
  showAttachment,
}: Omit<Props, 'attachments'> & { attachment: Attachment }) {
  // Must come before the plain image test, which would catch drawings too. The type is overridden
  // so that a press on the card opens a file, and title_link falls back to image_url to give it an
  // address.
  if (attachment.image_url && isDrawing(attachment.image_type)) {
    const { image_url, title_link = image_url } = attachment;
    return <AttachmentCard attachment={{ ...attachment, type: 'file', title_link }} />;
  }
  if (attachment.image_url) return <AttachedImage attachment={attachment} showAttachment={showAttachment} />;
  if (attachment.audio_url) return <VoiceMessage attachment={attachment} isOwn={isOwn} />;
  if (attachment.video_url) return <VideoMessage attachment={attachment} />;
  return <AttachmentCard attachment={attachment} timeFormat={timeFormat} />;
}
