import i18n from '@/i18n';
import { askFirst } from '@/lib/alert';
import { NavigationService } from '@/navigation/NavigationService';
import { withdrawQuestions } from '@/platform/alert';
import type { LinkParams } from '@/store/types';

/** Whether the way is free for what was pressed outside the app: a call ends as its screen goes, so its user is asked first. */
export async function leaveCall({ rid, isCall }: LinkParams): Promise<boolean> {
  const { navigationRef } = NavigationService;
  const screen = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  if (screen?.name !== 'JitsiMeetView') return true;
  // They take part in it already.
  if (isCall && rid === (screen.params as { rid: string }).rid) return false;
  // What was pressed before counts no more.
  withdrawQuestions();
  return askFirst({ message: i18n.t('Call_would_end'), confirmationText: i18n.t('Leave') });
}
