import { callJitsi } from '@/sync/calls/callJitsi';
import type { CallRoom } from '@/sync/calls/conferenceAddress';
import { hasEnded, tellEnd } from '@/sync/calls/endedCall';
import { getContext } from '@/sync/context';

/** Takes part in a call that was announced in the room, unless it is over. */
export async function joinCall(room: CallRoom & Parameters<typeof hasEnded>[1]) {
  const context = getContext();
  if (!context) return;
  if (hasEnded(context, room)) tellEnd();
  else await callJitsi(context, room);
}
