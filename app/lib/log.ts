import { isFDroidBuild } from '@/platform/buildSettings';
import { Refusal } from '@/platform/refusal';
import { reporting } from '@/platform/reporting';
import type { KeptEntry, ReportEntry } from '@/platform/reporting.types';
import { uncaughtErrors } from '@/platform/uncaughtErrors';

import { isCancelled } from './cancelled';

export { events, findEvent } from './analyticsEvents';

/** Answers false to keep a crash report from being sent. */
type BeforeSend = (report: KeptEntry) => boolean;

let serverMetadata: { serverVersion?: string } = {};
let beforeSend: BeforeSend[] = [];

// Undefined until the user's stored choice has been read. Until then reports wait, so that a refusal
// holds from the start.
let isCollecting: boolean | undefined;
const MAX_WAITING = 100;
let waiting: (() => void)[] = [];

/** How crash reports are sent. What was refused is still kept in memory, on the device. */
export const loggerConfig = {
  /** Whether errors that nobody caught are sent too. */
  autoNotify: true,
  registerBeforeSendCallback(callback: BeforeSend) {
    beforeSend.push(callback);
  },
  clearBeforeSendCallbacks() {
    beforeSend = [];
  },
};

let showError: ((error: Error) => void) | undefined;

/** Shows whoever develops the app what was caught, as it was thrown: a report lacks the addresses that lead to the sources. */
export const showErrors = (show: (error: Error) => void) => void (showError = show);

const analyticsService = {
  /** The first call also lets go the reports that wait for the user's choice. */
  setAnalyticsCollectionEnabled(enabled: boolean) {
    isCollecting = enabled;
    const due = waiting;
    waiting = [];
    due.forEach((send) => send());
  },
};

export const analytics = () => analyticsService;

/** Reporting is never a reason for the reported work to fail. */
function quietly(act: () => void) {
  try {
    act();
  } catch {
    // Nobody is left to tell.
  }
}

function sendIf(isAllowed: () => boolean, entry: KeptEntry) {
  const send = () => quietly(() => isAllowed() && reporting.send(entry));
  if (isCollecting !== undefined) send();
  else if (waiting.length < MAX_WAITING) waiting.push(send);
}

function reportError(error: unknown, isAutomatic: boolean) {
  if (isFDroidBuild || !(error instanceof Error)) return;
  // Cancelled requests are no faults.
  if (isCancelled(error) || error.message === 'Aborted' || error.name === 'AbortError') return;
  // Nor is a server's no, as against what a server could not do.
  if (error instanceof Refusal && !(error.status && error.status >= 500)) return;
  // What nobody caught shows by itself.
  if (!isAutomatic) showError?.(error);
  quietly(() => {
    const { name, message, stack } = error;
    const report = reporting.record({ kind: 'error', name, message, stack, details: { ...serverMetadata } });
    const isAllowed = () =>
      (loggerConfig.autoNotify || !isAutomatic) && beforeSend.every((callback) => callback(report));
    sendIf(isAllowed, report);
  });
}

function reportUse(entry: ReportEntry) {
  if (isFDroidBuild || isCollecting === false) return;
  quietly(() => sendIf(() => isCollecting === true, reporting.record(entry)));
}

export const logError = (error: unknown) => reportError(error, false);

/** An event without a name, as for a choice the table doesn't know, is left out. */
export function logEvent(name: string | undefined, params?: Record<string, unknown>) {
  if (name) reportUse({ kind: 'event', name, params });
}

export const setCurrentScreen = (name: string) => reportUse({ kind: 'screen', name });

export function logServerVersion(serverVersion: string) {
  serverMetadata = { serverVersion };
}

if (!isFDroidBuild) uncaughtErrors.listen((error) => reportError(error, true));
