import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { conference } from '@/platform/conference';
import { store } from '@/store';

import type { ServerContext } from '../context';
import { watchScreen } from '../watchScreen';
import { type CallRoom, conferenceAddress } from './conferenceAddress';

async function fetchAccessToken({ client }: ServerContext, rid: string): Promise<string | undefined> {
  try {
    return await client.methodCallWrapper<string>('jitsi:generateAccessToken', rid);
  } catch {
    // The conference may let the user in without one.
    logEvent(events.RA_JITSI_F);
    return undefined;
  }
}

/** Of the latest call that was asked for, while its token is awaited: whether its user still waits for it. */
let isAwaited: (() => boolean) | undefined;

/** Opens the room's video call, or a call without pictures, where its user hasn't gone on to something else meanwhile. */
export async function callJitsi(context: ServerContext, room: CallRoom, onlyAudio = false) {
  if (isAwaited?.()) return;
  logEvent(onlyAudio ? events.RA_JITSI_AUDIO : events.RA_JITSI_VIDEO);
  const { settings } = store.getState();
  if (!conferenceAddress(room, settings)) return showErrorAlert(i18n.t('Calls_not_enabled'));
  if (!conference) return showErrorAlert(i18n.t('Calls_not_supported'));

  let token: string | undefined;
  if (settings.Jitsi_Enabled_TokenAuth) {
    const isThere = watchScreen();
    isAwaited = isThere;
    token = await fetchAccessToken(context, room.rid);
    if (isAwaited === isThere) isAwaited = undefined;
    if (!isThere()) return;
  }
  const url = conferenceAddress(room, settings, token);
  if (url) NavigationService.navigate('JitsiMeetView', { url, onlyAudio, rid: room.rid });
}
