/*
 * Keeps what the user has changed in a room's form and saves it. The room itself is read anew on
 * each render and the edits are laid over it, so the changes of others show through where the user
 * has made none. The settings to send are derived from the edits and the picture, and the form
 * counts as changed when there are some. A successful save marks the edits as saved, while a
 * failed one leaves them for another try.
 */
import { useState } from 'react';

import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { AppEventEmitter } from '@/lib/appEvents';
import { isCancelled } from '@/lib/cancelled';
import { errorText } from '@/lib/errorText';
import { events, logEvent } from '@/lib/log';
import { getRoomTitle } from '@/lib/rooms';
import { showFailure } from '@/lib/showFailure';
import { refusalId } from '@/platform/refusal';
import { store } from '@/store';
import { getContext } from '@/sync/context';

import {
  changedSettings,
  editField,
  type Edits,
  keepSaved,
  readRoom,
  type RoomForm,
  showForm,
} from './roomForm';

const NAME_ERRORS = [
  'error-invalid-room-name',
  'error-duplicate-channel-name',
  'error-archived-duplicate-name',
];

const read = (room: SubscriptionRecord) => readRoom(room, getRoomTitle(room, store.getState().settings));

/** The room's settings with what the user makes of them. */
export function useRoomForm(room: SubscriptionRecord) {
  const [edits, setEdits] = useState<Edits>({});
  const [picture, setPicture] = useState<string | null>();
  const [nameError, setNameError] = useState<{ error?: unknown; reason?: string }>({});
  const [isSaving, setSaving] = useState(false);
  const stored = read(room);
  // An untouched picture is undefined and adds no key. Null does add one, as it stands for taking
  // the picture away.
  const settings = {
    ...changedSettings(edits),
    ...(picture !== undefined && { roomAvatar: picture }),
  };
  const isChanged = Object.keys(settings).length > 0;

  // Builds on the last edits rather than on those of this render, so that several changes in a row
  // all count.
  const change = <F extends keyof RoomForm>(field: F, value: RoomForm[F]) =>
    setEdits((last) => editField(last, stored, field, value));

  const tellFailure = (error: unknown) => {
    logEvent(events.RI_EDIT_SAVE_F);
    const id = refusalId(error);
    if (id && NAME_ERRORS.includes(id)) setNameError({ error: id, reason: errorText(error) });
    showFailure(error, i18n.t('There_was_an_error_while_action', { action: i18n.t('saving_settings') }));
  };

  const save = async () => {
    logEvent(events.RI_EDIT_SAVE);
    if (!isChanged) return showErrorAlert(i18n.t('Nothing_to_save'));
    const context = getContext();
    if (!context || isSaving) return;
    setSaving(true);
    // Takes away the mark of an earlier refusal before the name is tried again.
    setNameError({});
    try {
      await context.client.saveRoomSettings(room.rid, settings);
      // The room is read again because it may have changed during the request. The edits then
      // stand over the value it has now, whether or not the news of the save has arrived.
      setEdits((last) => keepSaved(last, read(room)));
      setPicture(undefined);
      AppEventEmitter.emit('Toast', { message: i18n.t('Settings_succesfully_changed') });
    } catch (error) {
      // Calling off is the user's own choice, so it is not told as a failure.
      if (!isCancelled(error)) tellFailure(error);
    } finally {
      setSaving(false);
    }
  };

  return {
    form: showForm(stored, edits),
    change,
    picture,
    setPicture,
    nameError,
    isChanged,
    isSaving,
    save,
  };
}
