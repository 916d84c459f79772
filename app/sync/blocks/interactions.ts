import { Cancelled } from '@/lib/cancelled';
import { Refusal } from '@/platform/refusal';

import { isCurrent, type ServerContext } from '../context';
import {
  findTrigger,
  generateTriggerId,
  handlePayloadUserInteraction,
  type InteractionAnswer,
  MODAL_ACTIONS,
  type Outcome,
} from './answers';

export const CONTAINER_TYPES = { VIEW: 'view', MESSAGE: 'message' } as const;

type Container = { type: 'view' | 'message'; id: string };

type Interaction = {
  type: 'blockAction' | 'viewSubmit' | 'viewClosed';
  actionId?: string;
  payload: object;
  container?: Container;
  mid?: string;
  rid?: string;
  viewId?: string;
};

/** The values of a form by block and action. */
export type ViewState = Record<string, Record<string, unknown>>;

async function triggerAction(
  context: ServerContext,
  appId: string,
  { type, actionId, payload, container, mid, rid, viewId }: Interaction,
): Promise<Outcome | undefined> {
  const triggerId = generateTriggerId(appId);
  const trigger = findTrigger(triggerId);
  const interaction = { type, actionId, payload, container, mid, rid, triggerId, viewId };
  const { isRefused, reply } = await context.client.requestInteraction(appId, interaction);
  if (!isCurrent(context)) throw new Cancelled();

  const { type: answered, ...answer } = (reply ?? {}) as InteractionAnswer;
  // The stream may have brought the same answer before.
  const outcome = handlePayloadUserInteraction(answered, { viewId, ...answer }) ?? trigger?.outcome;
  const isAnswered = outcome && outcome !== MODAL_ACTIONS.CLOSE;
  if (!isAnswered && (isRefused || answer.success === false)) throw new Refusal({ data: answer });
  return outcome;
}

export type BlockAction = {
  appId: string;
  actionId: string;
  blockId?: string;
  value: unknown;
  container: Container;
  mid?: string;
  rid?: string;
};

/** The user chose or pressed something in a message or a form. */
export const triggerBlockAction = (
  context: ServerContext,
  { appId, blockId, value, ...place }: BlockAction,
) => triggerAction(context, appId, { type: 'blockAction', payload: { blockId, value }, ...place });

type Submission = { appId: string; viewId: string; state: ViewState };

/** Sends what was filled in. Answers whether the form has done its work; rejects when it was not taken. */
export async function triggerSubmitView(context: ServerContext, { appId, viewId, state }: Submission) {
  const payload = { view: { id: viewId, state } };
  const outcome = await triggerAction(context, appId, { type: 'viewSubmit', payload, viewId });
  return !outcome || outcome === MODAL_ACTIONS.CLOSE;
}

/** Tells the app that the user left its form. */
export const triggerCancel = (
  context: ServerContext,
  { appId, viewId, state, view }: Submission & { view?: object },
) => {
  const payload = { view: { ...view, id: viewId, state }, isCleared: true };
  return triggerAction(context, appId, { type: 'viewClosed', payload, viewId });
};
