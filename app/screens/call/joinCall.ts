import type { SubscriptionRecord } from '@/database';
import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { debounce } from '@/lib/debounce';
import { callJitsi } from '@/sync/calls/callJitsi';
import type { CallRoom } from '@/sync/calls/conferenceAddress';
import { getContext } from '@/sync/context';

/** Presses that follow sooner open nothing more. */
const ONE_OPENING = 1000;

type Room = CallRoom & Partial<Pick<SubscriptionRecord, 'jitsiTimeout'>>;

/** Takes part in a call that was announced in the room, unless it is over. */
export const joinCall = debounce(
  (room: Room) => {
    const context = getContext();
    if (!context) return;
    // The server dates the end by its own clock.
    if (room.jitsiTimeout && room.jitsiTimeout.getTime() < context.client.serverTime()) {
      showErrorAlert(i18n.t('Call_already_ended'));
    } else void callJitsi(context, room);
  },
  ONE_OPENING,
  true,
);
