import { useSyncExternalStore } from 'react';

import type { AlertOptions, AlertRequest, PromptOptions } from './alert.types';

// The browser has no system dialog with buttons of one's own, so the app draws the same one everywhere.
let alerts: readonly AlertRequest[] = [];
let lastId = 0;
let owner: object | undefined;
const listeners = new Set<() => void>();

function update(next: readonly AlertRequest[]) {
  alerts = next;
  listeners.forEach((listener) => listener());
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function add(request: Omit<AlertRequest, 'id' | 'owner'>): number {
  const id = ++lastId;
  update([...alerts, { id, owner, ...request }]);
  return id;
}

const wordsOf = ({ title, message, buttons = [] }: AlertOptions) =>
  JSON.stringify([title, message, ...buttons.map(({ text }) => text)]);

const cancel = ({ buttons }: AlertRequest) => buttons.find(({ style }) => style === 'cancel')?.onPress?.();

/**
 * Puts a dialog in line and answers its id. The same words are not shown twice, as after a double press: the newer dialog
 * takes the place of the one that waits, which counts as cancelled.
 */
export function showAlert({ title, message, buttons = [], cancelable = false }: AlertOptions): number {
  const request = { title, message, buttons, cancelable };
  const same = alerts.find((alert) => !alert.input && wordsOf(alert) === wordsOf(request));
  if (!same) return add(request);
  update(alerts.map((alert) => (alert === same ? { id: same.id, owner, ...request } : alert)));
  cancel(same);
  return same.id;
}

/** A dialog that asks for a text. */
export function showPrompt({ secure = false, placeholder, value, ...options }: PromptOptions): number {
  const { title, message, buttons = [], cancelable = false } = options;
  return add({ title, message, buttons, cancelable, input: { secure, placeholder, value } });
}

/** Takes a dialog off the screen or out of the line. Runs none of its buttons. */
export function dismissAlert(id: number) {
  update(alerts.filter((alert) => alert.id !== id));
}

/** Takes back dialogs that have lost their sense, which counts as cancelled. */
function withdraw(isOver: (alert: AlertRequest) => boolean) {
  const ended = alerts.filter(isOver);
  if (!ended.length) return;
  update(alerts.filter((alert) => !isOver(alert)));
  ended.forEach(cancel);
}

/** What was asked can't be done any more. What only tells something stays. */
export const withdrawQuestions = () => withdraw(({ buttons }) => buttons.length > 1);

/** Says on whose behalf dialogs are raised from now on. Those of the owner before go, and count as cancelled. */
export function setAlertOwner(next: object | undefined) {
  const former = owner;
  owner = next;
  if (former && former !== next) withdraw((alert) => alert.owner === former);
}

/** The dialogs waiting for an answer; the first is the one to show. */
export const useAlerts = () => useSyncExternalStore(subscribe, () => alerts);
