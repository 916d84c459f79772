import type { Attachment } from '@/database';
import i18n from '@/i18n';

/** Of a recording made here, whose description tells nothing else. */
export function recordedSeconds({ audio_url, description }: Attachment): number | undefined {
  const seconds = Number(description || undefined);
  return audio_url && seconds >= 0 ? seconds : undefined;
}

/** The words that stand for an attachment where it isn't drawn. */
export function attachmentName(attachment: Attachment): string {
  const seconds = recordedSeconds(attachment);
  if (seconds !== undefined) return `${i18n.t('Audio')} ${Math.round(seconds)}″`;
  return attachment.description || attachment.text || attachment.title || '';
}

export const nameAttachments = (attachments: Attachment[] | undefined): string =>
  Array.isArray(attachments) ? attachments.map(attachmentName).filter(Boolean).join(', ') : '';
