import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { nameServer } from '@/lib/nameServer';
import { isCurrent, type ServerContext } from '@/sync/context';
import type { GroupSend, GroupSendRoom } from '@/sync/groupSend/groupSend';
import { isBeingLeft } from '@/sync/session/forgetServer';
import { readUserId } from '@/sync/session/storedSession';

import type { GroupSendTask } from './TaskCard';

const MOST_NAMES = 5;

function nameSome(rooms: GroupSendRoom[]): string {
  const names = rooms.slice(0, MOST_NAMES).map(({ name }) => name);
  if (rooms.length > MOST_NAMES) names.push('…');
  return names.join(', ');
}

/** Whoever has gone on to another workspace is told which one it was. After a logout nobody is. */
async function tell(context: ServerContext, message: string) {
  const { server } = context;
  if (isCurrent(context)) showErrorAlert(message, i18n.t('Oops'));
  else if (!isBeingLeft(server) && (await readUserId(server))) showErrorAlert(message, nameServer(server));
}

async function tellFailedText(context: ServerContext, send: GroupSend) {
  const failed = await send.finished;
  if (!failed.length) return;
  await tell(context, i18n.t('Group_text_failed', { n: failed.length, names: nameSome(failed) }));
}

/** Files are sent only while their screen is there, texts go on to the end. Whom either doesn't reach then has to be told. */
export function leaveTasks(context: ServerContext, tasks: GroupSendTask[], rooms: GroupSendRoom[]) {
  const leftOut = new Set<GroupSendRoom>();
  for (const task of tasks) {
    const { send } = task;
    if (!send) continue;
    const { successCount, failed } = send.read();
    const waiting = rooms.slice(successCount + failed.length);
    // The screen has told how it ended.
    if (!waiting.length) continue;
    if ('file' in task) {
      send.stop();
      [...failed, ...waiting].forEach((room) => leftOut.add(room));
    } else void tellFailedText(context, send);
  }
  if (leftOut.size) void tell(context, i18n.t('Not_received_by', { names: nameSome([...leftOut]) }));
}
