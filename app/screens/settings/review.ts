import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logError, logEvent } from '@/lib/log';
import { REVIEW_KEY } from '@/lib/storageKeys';
import { STORE_NAME, STORE_REVIEW_LINK } from '@/platform/appStore';
import { keyValueStore } from '@/platform/keyValueStore';
import { links } from '@/platform/links';

/** Leads to the store's page for rating the app. */
export async function onReviewPress() {
  logEvent(events.SE_REVIEW_THIS_APP);
  // Who has rated is not to be asked again.
  await keyValueStore.setItem(REVIEW_KEY, JSON.stringify({ doneReview: true })).catch(logError);
  try {
    if (STORE_REVIEW_LINK) await links.open(STORE_REVIEW_LINK);
  } catch {
    logEvent(events.SE_REVIEW_THIS_APP_F);
    showErrorAlert(i18n.t('Review_app_unable_store', { store: STORE_NAME }));
  }
}
