import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';

import type { ServerContext } from '../context';
import { askRoom, getSubscriptionByRoomId } from '../rooms/lookups';

type Called = { jitsiTimeout?: Date | string | null };

/** Whether the call of a room is over. The server dates its end by its own clock. */
export const hasEnded = ({ client }: ServerContext, { jitsiTimeout }: Called) =>
  Boolean(jitsiTimeout) && new Date(jitsiTimeout!).getTime() < client.serverTime();

/** Whether it is over by now: this device may have been away while it went on. */
export async function hasEndedMeanwhile(context: ServerContext, rid: string): Promise<boolean> {
  const room = await askRoom(context, rid)
    .then((answer) => answer.room)
    .catch(() => getSubscriptionByRoomId(context, rid));
  return Boolean(room && hasEnded(context, room));
}

export const tellEnd = () => showErrorAlert(i18n.t('Call_already_ended'));
