/*
 * Fetches an attachment's picture or video and hands it to the device's album under a name made
 * from its title and type. The hook puts a guard against double taps, a permission request and a
 * toast for the outcome around that, so a caller needs only `save` and `isSaving`.
 */
import { useCallback, useRef, useState } from 'react';

import type { Attachment } from '@/database';
import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { album } from '@/platform/album';
import { isFailure } from '@/platform/failure';
import { files } from '@/platform/files';
import { permissions } from '@/platform/permissions';
import { downloadMedia } from '@/screens/message/parts/mediaFile';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import { decodeTitle, savedName } from './fileName';

async function saveToAlbum({ image_url, image_type, video_url, video_type, title }: Attachment) {
  const state = store.getState();
  const place = { user: getUserSelector(state), baseUrl: state.server.server };
  // An attachment with both addresses counts as a picture: address, type and fallback ending all
  // follow `image_url`.
  const path = await downloadMedia(String(image_url || video_url), place);
  const type = image_url ? image_type : video_type;
  await album.save(files.uri(path), savedName(decodeTitle(title), type, image_url ? 'jpg' : 'mp4'));
}

/** Puts an attachment among the user's own pictures and tells how it went. */
export function useSaving(attachment: Attachment) {
  const [isSaving, setSaving] = useState(false);
  // A ref changes at once, where the state waits for a render: a second tap while the permission
  // is still being asked already finds it true.
  const isBusy = useRef(false);

  const save = useCallback(async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      // Without the permission nothing is downloaded and no toast appears, but `finally` still
      // frees the guard.
      if ((await permissions.request('WRITE_EXTERNAL_STORAGE')) !== 'granted') return;
      setSaving(true);
      await saveToAlbum(attachment);
      AppEventEmitter.emit('Toast', { message: i18n.t('saved_to_gallery') });
    } catch (error) {
      const failed = attachment.image_url ? 'error-save-image' : 'error-save-video';
      const message = i18n.t(isFailure(error, 'Album_refused') ? 'Album_refused' : failed);
      AppEventEmitter.emit('Toast', { message });
    } finally {
      isBusy.current = false;
      setSaving(false);
    }
  }, [attachment]);

  return { save, isSaving };
}
