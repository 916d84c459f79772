import { AppEventEmitter } from '@/lib/appEvents';
import { randomString } from '@/lib/randomString';
import { NavigationService } from '@/navigation/NavigationService';

export const MODAL_ACTIONS = {
  MODAL: 'modal',
  OPEN: 'modal.open',
  CLOSE: 'modal.close',
  UPDATE: 'modal.update',
  ERRORS: 'errors',
} as const;

export type Outcome = 'errors' | 'modal.update' | 'modal.open' | 'modal.close';

/** A form as its app describes it. */
export type AppView = {
  id?: string;
  title?: unknown;
  close?: { text?: unknown } | null;
  submit?: { text?: unknown } | null;
  blocks?: unknown;
};

export type InteractionAnswer = {
  type?: string;
  triggerId?: string;
  viewId?: string;
  appId?: string;
  mid?: string;
  view?: AppView;
  errors?: unknown;
  success?: boolean;
};

/** What a form is opened with. */
export type FormData = Omit<InteractionAnswer, 'type'> & { triggerId: string; viewId: string; appId: string };

/** What an app did on the user's account. Only one answer counts for it. */
export type Trigger = { appId: string; outcome?: Outcome };

const pending = new Map<string, Trigger>();

export const findTrigger = (triggerId: string) => pending.get(triggerId);

/** A new id for what the user asks of an app; answers that name it are the app's to that. */
export function generateTriggerId(appId: string | null | undefined): string {
  const triggerId = randomString(17);
  pending.set(triggerId, { appId: appId ?? '' });
  return triggerId;
}

/** By its prefix, no form can take the name of another event of the app. */
export const formEvent = (viewId: string) => `form:${viewId}` as const;

function carryOut(type: string | undefined, data: FormData): Outcome {
  switch (type) {
    case MODAL_ACTIONS.ERRORS:
    case MODAL_ACTIONS.UPDATE:
      AppEventEmitter.emit(formEvent(data.viewId), { ...data, type });
      return type;
    case MODAL_ACTIONS.OPEN:
    case MODAL_ACTIONS.MODAL:
      NavigationService.navigate('ModalBlockView', { data });
      return MODAL_ACTIONS.OPEN;
    default:
      return MODAL_ACTIONS.CLOSE;
  }
}

/** Does what an app answered, be it as the reply to a request or later. What nobody asked for is ignored. */
export function handlePayloadUserInteraction(
  type: string | undefined,
  { triggerId = '', ...answer }: InteractionAnswer,
): Outcome | undefined {
  const trigger = pending.get(triggerId);
  pending.delete(triggerId);
  const viewId = answer.view?.id || answer.viewId;
  if (!trigger?.appId || !viewId) return undefined;
  trigger.outcome = carryOut(type, { triggerId, appId: trigger.appId, ...answer, viewId });
  return trigger.outcome;
}
