import { memo } from 'react';

import type { Attachment } from '@/database';

import { AttachedImage } from './AttachedImage';
import { AttachmentCard } from './AttachmentCard';

type Props = {
  attachments?: Attachment[] | null;
  timeFormat?: string;
  showAttachment?: (attachment: Attachment) => void;
};

/** What hangs on a message: pictures, files, quoted messages. */
export const Attachments = memo(function Attachments({ attachments, timeFormat, showAttachment }: Props) {
  if (!Array.isArray(attachments)) return null;
  return attachments.map((attachment, index) =>
    attachment.image_url ? (
      <AttachedImage key={index} attachment={attachment} showAttachment={showAttachment} />
    ) : (
      <AttachmentCard key={index} attachment={attachment} timeFormat={timeFormat} />
    ),
  );
});
