import i18n from '@/i18n';
import { showErrorAlert } from '@/lib/alert';
import { events, logError, logEvent } from '@/lib/log';
import { REVIEW_KEY } from '@/lib/storageKeys';
import { showAlert } from '@/platform/alert';
import type { AlertButton } from '@/platform/alert.types';
import { STORE_NAME, STORE_REVIEW_LINK } from '@/platform/appStore';
import { isFDroidBuild } from '@/platform/buildSettings';
import { device } from '@/platform/device';
import { keyValueStore } from '@/platform/keyValueStore';
import { links } from '@/platform/links';

/** After so much has gone well in one run of the app, the user is asked for a rating. */
const ENOUGH_EVENTS = 5;
const DAYS_BETWEEN = 7;
const DAY = 86_400_000;
/** Lets the user see first how the last thing went. */
const PAUSE = 2000;

type Answer = { /** When the user put it off. */ lastReview?: number; doneReview?: boolean };

const storeAnswer = (answer: Answer) =>
  keyValueStore.setItem(REVIEW_KEY, JSON.stringify(answer)).catch(logError);

/** Leads to the store's page for rating the app. */
export async function onReviewPress() {
  logEvent(events.SE_REVIEW_THIS_APP);
  // Whoever has rated is not to be asked again.
  await storeAnswer({ doneReview: true });
  try {
    if (STORE_REVIEW_LINK) await links.open(STORE_REVIEW_LINK);
  } catch {
    logEvent(events.SE_REVIEW_THIS_APP_F);
    showErrorAlert(i18n.t('Review_app_unable_store', { store: STORE_NAME }));
  }
}

function askForReview() {
  const yes: AlertButton = { text: i18n.t('Review_app_yes'), onPress: onReviewPress };
  const later: AlertButton = {
    text: i18n.t('Review_app_later'),
    style: 'cancel',
    onPress: () => void storeAnswer({ lastReview: Date.now() }),
  };
  const no: AlertButton = {
    text: i18n.t('Review_app_no'),
    onPress: () => void storeAnswer({ doneReview: true }),
  };
  showAlert({
    title: i18n.t('Review_app_title'),
    message: i18n.t('Review_app_desc', { store: STORE_NAME }),
    buttons: device.isIOS ? [yes, later, no] : [later, no, yes],
    cancelable: true,
  });
}

async function askIfDue() {
  const { lastReview = 0, doneReview }: Answer = JSON.parse(
    (await keyValueStore.getItem(REVIEW_KEY)) ?? '{}',
  );
  const days = Math.round((Date.now() - lastReview) / DAY);
  if (days >= DAYS_BETWEEN && !doneReview) setTimeout(askForReview, PAUSE);
}

let positiveEvents = 0;

/** Notes that something went well for the user. */
export function pushPositiveEvent() {
  // A browser has no store to rate the app in.
  if (isFDroidBuild || !STORE_REVIEW_LINK || positiveEvents >= ENOUGH_EVENTS) return;
  positiveEvents++;
  if (positiveEvents === ENOUGH_EVENTS) askIfDue().catch(logError);
}
