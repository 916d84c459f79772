/*
 * Passes what the browser reports as uncaught, thrown or rejected, to one listener.
 */
import type { UncaughtErrors } from './uncaughtErrors.types';

export const uncaughtErrors: UncaughtErrors = {
  listen(listener) {
    window.addEventListener('error', (event) => listener(event.error));
    window.addEventListener('unhandledrejection', (event) => listener(event.reason));
  },
};
