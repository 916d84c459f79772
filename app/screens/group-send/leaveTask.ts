import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { isCurrent, type ServerContext } from '@/sync/context';

import type { GroupSendTask } from './TaskCard';

const MOST_NAMES = 5;

/** Files are sent only while their screen is there. A text goes on to the end, and what fails then has to be told. */
export async function leaveTask(context: ServerContext, task: GroupSendTask, roomCount: number) {
  const { send } = task;
  if ('file' in task) send?.stop();
  if ('file' in task || !send) return;
  const state = send.read();
  // The screen has told how it ended.
  if (state.successCount + state.failed.length === roomCount) return;
  const failed = await send.finished;
  if (!failed.length || !isCurrent(context)) return;
  const names = failed.slice(0, MOST_NAMES).map(({ name }) => name);
  if (failed.length > MOST_NAMES) names.push('…');
  showErrorAlert(i18n.t('Group_text_failed', { n: failed.length, names: names.join(', ') }), i18n.t('Oops'));
}
