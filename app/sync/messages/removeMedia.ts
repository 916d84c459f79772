import { formatAttachmentUrl } from '@/client/credentials';
import type { Attachment } from '@/database';
import { AppEventEmitter } from '@/lib/appEvents';
import { logError } from '@/lib/log';
import { mediaCache } from '@/platform/mediaCache';

import type { ServerContext } from '../context';

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** What hung on deleted messages falls silent, and what was kept of it goes. */
export function removeMedia({ server }: ServerContext, messages: { attachments?: Attachment[] }[]) {
  const urls = messages
    .flatMap(({ attachments }) => attachments ?? [])
    // A quote only shows what hangs on another.
    .filter(({ message_link }) => !message_link)
    .flatMap(({ audio_url, video_url, image_url, title_link }) => [
      audio_url,
      video_url,
      image_url,
      title_link,
    ])
    .filter(isText);
  if (!urls.length) return;
  AppEventEmitter.emit('MEDIA_REMOVED', { urls });
  for (const url of new Set(urls)) {
    mediaCache.remove(formatAttachmentUrl(url, undefined, undefined, server)).catch(logError);
  }
}
