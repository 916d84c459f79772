/*
 * Answers what people do in the desk's notice and forms. `interact` picks a handler by the type of
 * the interaction and its container; the handler returns what is to happen to a dialog, or
 * undefined where there is nothing to show, and outcomes are posted in the room as the desk's
 * user. No open form is remembered here: its view id carries the room, so an update has to keep
 * that id.
 */
import { joinedRoom } from '../calls/access';
import { CallError } from '../calls/errors';
import { asRecord } from '../calls/params';
import { requireWritable } from '../domains/messages';
import { post } from '../live/posting';
import { randomId } from '../workspace/ids';
import type { Block, BlockElement, Room, User } from '../workspace/types';
import type { Workspace } from '../workspace/workspace';
import {
  APPROVAL_BLOCK,
  findErrors,
  findLamp,
  loanForm,
  loanRules,
  needsApproval,
  readLoan,
} from './loan-form';
import type { App, AppAnswer, Interaction } from './types';

/** Lends lamps to colleagues: by a notice with buttons, and by a form. */
export const sampleDesk: App = { id: 'sample-desk', interact };

export const DESK_USERNAME = 'sample.desk';

/** The form knows by its id to which room its outcome goes. */
export const openLoanForm = (rid: string): AppAnswer => ({
  type: 'modal.open',
  view: loanForm(`${rid}.${randomId()}`, findLamp('mist')),
});

function interact(interaction: Interaction): AppAnswer {
  const { type, container } = interaction;
  if (type === 'viewSubmit') return submit(interaction);
  if (type === 'viewClosed') return undefined;
  if (type === 'blockAction' && container.type === 'message') return chooseInMessage(interaction);
  if (type === 'blockAction' && container.type === 'view') return chooseInForm(interaction);
  throw new CallError('error-invalid-interaction', 'The app does not know this interaction');
}

function submit({ services, workspace, user, viewId, payload }: Interaction): AppAnswer {
  const room = roomOfForm(workspace, user, viewId);
  const loan = readLoan(asRecord(payload.view).state);
  const errors = findErrors(loan);
  // Errors come before approval: 3 of a lamp with 1 in stock are refused at once, without asking
  // for an approver.
  if (Object.keys(errors).length > 0) return { type: 'errors', viewId, errors };
  // Same view id, now with the approver's field. Nothing is posted until the form is submitted
  // again.
  if (needsApproval(loan)) return { type: 'modal.update', view: loanForm(viewId, loan.lamp, true) };
  const { lamp, purpose, count, returnBy, approver } = loan;
  // Stays an empty string without an approver, so that the message ends after the date of return.
  const approval = approver && `，由 @${approver} 批准`;
  post(services, workspace, room, desk(workspace), {
    msg: `${user.name}借了 ${count} 台${lamp.name}，用途：${purpose}，${returnBy} 前归还${approval}`,
  });
  return { type: 'modal.close', viewId };
}

function chooseInForm({ workspace, user, actionId, payload, container }: Interaction): AppAnswer {
  const viewId = String(container.id);
  const room = roomOfForm(workspace, user, viewId);
  if (actionId === 'rules') return { type: 'modal.open', view: loanRules(`${room._id}.${randomId()}`) };
  // Any action but `rules` counts as a choice of lamp, so a further control that sends actions
  // from the form needs its own branch before this. The block id tells whether the approver's
  // field was showing, and keeps it there.
  return {
    type: 'modal.update',
    view: loanForm(viewId, findLamp(payload.value), payload.blockId === APPROVAL_BLOCK),
  };
}

/** Every choice is answered below the notice, whose number of replies thus counts them. */
function chooseInMessage({
  services,
  workspace,
  user,
  actionId,
  payload,
  container,
}: Interaction): AppAnswer {
  const message = workspace.messages.get(String(container.id));
  const { room } = joinedRoom(workspace, user, message?.rid);
  // The control is taken from the stored message, so an action id that isn't on it is refused,
  // `borrow` included.
  const element = message?.blocks?.flatMap(controlsOf).find((candidate) => candidate.actionId === actionId);
  if (!message || !element) throw new CallError('error-invalid-action', 'There is nothing to choose here');
  if (actionId === 'borrow') return openLoanForm(room._id);

  const title = (element.text ?? element.placeholder)?.text ?? actionId;
  // One value or several become a list: `['light', 'price']` under `topics` gives 光线 and 价格. A
  // picked date has no options to look in and stands for itself.
  const chosen = [payload.value].flat().map((value) => labelOf(element, value));
  const choice =
    element.type === 'button' ? `点了「${title}」` : `在「${title}」中选了：${chosen.join('、')}`;
  // The number is worked out before the reply is posted: with 2 replies so far, this one says 3.
  post(services, workspace, room, desk(workspace), {
    msg: `${user.name}${choice}（第 ${(message.tcount ?? 0) + 1} 次操作）`,
    tmid: message._id,
    tshow: true,
  });
  return undefined;
}

const controlsOf = ({ accessory, elements = [] }: Block): BlockElement[] =>
  [accessory, ...elements].flatMap((element) => (element && 'actionId' in element ? element : []));

const labelOf = ({ options }: BlockElement, value: unknown) =>
  options?.find((option) => option.value === value)?.text.text ?? String(value);

function roomOfForm(workspace: Workspace, user: User, viewId: string): Room {
  // `room7.x1` gives `room7`, which relies on room ids having no dot of their own.
  const { room, subscription } = joinedRoom(workspace, user, viewId.split('.')[0]);
  requireWritable(workspace, room, subscription);
  return room;
}

/**
 * Polls post as this user too, so neither app can post in a workspace that lacks it.
 */
export function desk({ users }: Workspace): User {
  const user = users.named(DESK_USERNAME);
  if (user) return user;
  throw new CallError('error-app-disabled', 'The app is not installed in this workspace');
}
