import i18n from '@/i18n';
import { askFirst } from '@/lib/alert';
import { nameServer } from '@/lib/nameServer';
import { getRoomTitle } from '@/lib/rooms';
import { store } from '@/store';
import { getUserSelector } from '@/store/selectors';

import { isCurrent, type ServerContext } from '../context';
import { getRoomSummary } from '../rooms/lookups';
import { callJitsi } from './callJitsi';
import type { CallRoom } from './conferenceAddress';

/** Asks before a call that the user did not start: else whoever sends a link could see and hear them. */
export async function offerCall(context: ServerContext, room: CallRoom) {
  // A link can give a room any name, and even name one that isn't there.
  const { t, name, fname } = await getRoomSummary(context, room.rid);
  if (!isCurrent(context)) return;
  const known = { ...room, t, name: name ?? room.name ?? '', fname };
  const state = store.getState();
  const isAgreed = await askFirst({
    title: i18n.t('Video_call'),
    message: i18n.t('Call_offered', {
      room: getRoomTitle(known, state.settings, getUserSelector(state).username),
      server: nameServer(context.server),
    }),
    confirmationText: i18n.t('Join'),
  });
  if (isAgreed && isCurrent(context)) await callJitsi(context, known);
}
