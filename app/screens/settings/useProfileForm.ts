import { useState } from 'react';

import i18n from '@/i18n';
import { AppEventEmitter } from '@/lib/appEvents';
import { events, logError, logEvent } from '@/lib/log';
import { showFailure } from '@/lib/showFailure';
import { Failure } from '@/platform/failure';
import { store, useAppSelector } from '@/store';
import { setUser } from '@/store/actions/login';
import { getUserSelector } from '@/store/selectors';
import type { User } from '@/store/types';
import { storeRecords } from '@/sync/catalogues/storeRecords';
import { getContext, isCurrent, type ServerContext } from '@/sync/context';
import { askOwnRecord } from '@/sync/session/ownRecord';

type Form = { name: string; company: string; title: string };
type Edits = Partial<Form>;

const read = ({ name = '', customFields }: Pick<User, 'name' | 'customFields'>): Form => ({
  name,
  company: String(customFields?.company ?? ''),
  title: String(customFields?.title ?? ''),
});

/** The picture goes first: the answer to the rest tells its new version. */
async function saveProfile(context: ServerContext, edits: Edits, picture?: string) {
  const { client } = context;
  // The picture's call would wait for the next connection, and so would the user.
  if (picture && !store.getState().meteor.connected) throw new Failure('Network_failed');
  if (picture) await client.setAvatarFromService({ data: picture, service: 'upload' });
  // All fields are sent, and what the user left alone may have been changed on another device.
  const told = await askOwnRecord(context);
  const latest = isCurrent(context) ? store.getState().login.user : told;
  const { name, ...customFields } = { ...read(latest), ...edits };
  const { user } = await client.saveUserProfile({ name }, customFields);
  if (!isCurrent(context)) return;
  const { id, username } = store.getState().login.user;
  const { avatarETag } = user;
  store.dispatch(setUser({ name: user.name ?? name, customFields, avatarETag }));
  if (id) await storeRecords(context, 'users', new Map([[id, { username, avatarETag }]])).catch(logError);
}

/** What the user may change of the own profile. Entries stand until they are saved, whatever else changes meanwhile. */
export function useProfileForm() {
  const stored = read(useAppSelector(getUserSelector));
  const [edits, setEdits] = useState<Edits>({});
  const [picture, setPicture] = useState<string>();
  const [isSaving, setSaving] = useState(false);
  const form = { ...stored, ...edits };
  const fields = Object.keys(stored) as (keyof Form)[];
  const isChanged = picture !== undefined || fields.some((field) => form[field] !== stored[field]);

  const change = (field: keyof Form, value: string) => setEdits((last) => ({ ...last, [field]: value }));

  const save = async () => {
    const context = getContext();
    if (!context || !isChanged || isSaving) return;
    setSaving(true);
    try {
      await saveProfile(context, edits, picture);
      logEvent(events.PROFILE_SAVE_CHANGES);
      // What was typed while it was being saved is still to be saved.
      setEdits((last) =>
        Object.fromEntries(
          Object.entries(last).filter(([field, value]) => value !== edits[field as keyof Form]),
        ),
      );
      setPicture((last) => (last === picture ? undefined : last));
      AppEventEmitter.emit('Toast', { message: i18n.t('Profile_saved_successfully') });
    } catch (error) {
      logEvent(events.PROFILE_SAVE_CHANGES_F);
      showFailure(error, i18n.t('There_was_an_error_while_action', { action: i18n.t('saving_profile') }));
    } finally {
      setSaving(false);
    }
  };

  return { form, change, picture, setPicture, isChanged, isSaving, save };
}
