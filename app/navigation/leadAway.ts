import { AppEventEmitter } from '@/lib/appEvents';
import { withdrawQuestions } from '@/platform/alert';

/** Takes back what was asked and offered on a screen that its user is led away from: it speaks of something out of sight. */
export function leadAway() {
  withdrawQuestions();
  AppEventEmitter.emit('LED_AWAY');
}
