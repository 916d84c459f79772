import type { Attachment } from '@/database';
import i18n from '@/i18n';

import { plainPreview } from '../plainPreview';

/** Of a recording made here, whose description tells nothing else. */
export function recordedSeconds({ audio_url, description }: Attachment): number | undefined {
  const seconds = Number(description || undefined);
  return audio_url && seconds >= 0 ? seconds : undefined;
}

/** What was written to an attachment, with its markup. */
export const attachmentWords = (attachment: Attachment): string | undefined =>
  recordedSeconds(attachment) === undefined ? attachment.description || attachment.text : undefined;

/** What stands for an attachment where it isn't drawn, as plain text: the name of a file has no markup. */
export function attachmentName(attachment: Attachment): string {
  const seconds = recordedSeconds(attachment);
  if (seconds !== undefined) return `${i18n.t('Audio')} ${Math.round(seconds)}″`;
  return plainPreview(attachmentWords(attachment) ?? '') || attachment.title || '';
}

export const nameAttachments = (attachments: Attachment[] | undefined): string =>
  Array.isArray(attachments) ? attachments.map(attachmentName).filter(Boolean).join(', ') : '';
