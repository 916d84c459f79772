/*
 * Passes what a user does in an app's form or message to that app and turns its answer into a
 * reply. The app is found by the id in the path and gets the request's fields in a uniform shape,
 * with missing ones as empty text. Opened forms also go out through tellAnswer.
 */
import { poll } from '../apps/poll';
import { sampleDesk } from '../apps/sample-desk';
import type { App, AppAnswer } from '../apps/types';
import { notFound } from '../calls/errors';
import { asRecord, requireText } from '../calls/params';
import { json, Reply } from '../calls/reply';
import type { User } from '../workspace/types';
import type { Services } from './services';

const apps: App[] = [sampleDesk, poll];

/** What people do with the buttons, menus and forms of apps. */
export function addInteractions(services: Services) {
  services.calls.rest('POST /api/apps/ui.interaction/:appId/', ({ workspace, user, path, body }) => {
    const app = apps.find(({ id }) => id === path.appId);
    if (!app) throw notFound('There is no such app');
    const triggerId = requireText(body, 'triggerId');
    const answer = app.interact({
      services,
      workspace,
      user,
      type: requireText(body, 'type'),
      actionId: String(body.actionId ?? ''),
      payload: asRecord(body.payload),
      container: asRecord(body.container),
      viewId: String(body.viewId ?? ''),
    });
    // Having nothing to say is a success, with an empty body.
    if (!answer) return new Reply(200, {}, '');
    // Forms are announced on the stream as well, since apps may open them long after the request.
    if (answer.type === 'modal.open') tellAnswer(services, user, app.id, triggerId, answer);
    // Refused entries are the one answer with status 422. The ids come last, so an app's answer
    // can't replace them.
    return json(answer.type === 'errors' ? 422 : 200, { ...answer, appId: app.id, triggerId });
  });
}

export function tellAnswer(
  { news }: Services,
  { _id }: User,
  appId: string,
  triggerId: string,
  answer: AppAnswer,
) {
  news.toUser(_id, 'uiInteraction', { ...answer, appId, triggerId });
}
