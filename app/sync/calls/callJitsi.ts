import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logEvent } from '@/lib/log';
import { NavigationService } from '@/navigation/NavigationService';
import { conference } from '@/platform/conference';
import { store } from '@/store';

import { isCurrent, type ServerContext } from '../context';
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

/** Opens the room's video call, or a call without pictures. */
export async function callJitsi(context: ServerContext, room: CallRoom, onlyAudio = false) {
  logEvent(onlyAudio ? events.RA_JITSI_AUDIO : events.RA_JITSI_VIDEO);
  const { settings } = store.getState();
  if (!conferenceAddress(room, settings)) return showErrorAlert(i18n.t('Calls_not_enabled'));
  if (!conference) return showErrorAlert(i18n.t('Calls_not_supported'));

  const token = settings.Jitsi_Enabled_TokenAuth ? await fetchAccessToken(context, room.rid) : undefined;
  const url = conferenceAddress(room, settings, token);
  if (!url || !isCurrent(context)) return;
  NavigationService.navigate('JitsiMeetView', { url, onlyAudio, rid: room.rid });
}
