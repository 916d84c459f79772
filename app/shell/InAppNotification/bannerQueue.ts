import type { InAppNotification } from '@/lib/appEvents';

/** How long a banner takes to leave: less when the user pushes it away. */
export const SLIDE_MS = 300;
export const QUICK_SLIDE_MS = 200;

export type BannerQueue = {
  shown?: InAppNotification;
  /** Of those that came while another was shown, the newest. */
  waiting?: InAppNotification;
  /** Set while the shown banner slides out: how long that takes. */
  leavingMs?: number;
};

type Event =
  | { type: 'arrived'; notification: InAppNotification }
  | { type: 'dismissed'; inMs?: number }
  | { type: 'left' }
  /** None of them leads anywhere any more. */
  | { type: 'ended' };

export function bannerQueue(queue: BannerQueue, event: Event): BannerQueue {
  switch (event.type) {
    case 'arrived':
      return queue.shown
        ? { leavingMs: SLIDE_MS, ...queue, waiting: event.notification }
        : { shown: event.notification };
    case 'dismissed':
      return { leavingMs: event.inMs ?? SLIDE_MS, ...queue };
    case 'left':
      return { shown: queue.waiting };
    case 'ended':
      return {};
  }
}
