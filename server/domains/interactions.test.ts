/** @jest-environment node */
import { findSeed } from '../seeds';
import { act, call, connect, signIn, start, stop, withPassword } from '../test-client';

// Only the stop is shared: each test starts the server itself before it signs anyone in.
afterEach(stop);

/**
 * Ids from this seed are used against the running server, so both have to come out the same.
 */
const { rooms, messages } = findSeed('demo')();
const rid = rooms.named('sample-room')?._id ?? '';
/**
 * The room's first message with blocks is the one whose buttons and menus are used below.
 */
const notice = messages.inRoom(rid).find(({ blocks }) => blocks)?._id ?? '';
/**
 * History gives the newest first, thread replies included, so one message is enough.
 */
const latest = async () =>
  (await act('second', 'GET channels.history', { roomId: rid, count: 1 })).messages[0];

/**
 * Counted through the whole file, so that no two interactions share a trigger.
 */
let triggers = 0;
/**
 * Signs in once and returns a function for many interactions. The body is spread last and can
 * bring its own triggerId; appId goes into the path as it is, so it can hold escapes.
 */
async function interactAs(username: string) {
  const { headers } = await signIn(username);
  return (body: object, appId = 'sample-desk') =>
    call(`POST /api/apps/ui.interaction/${appId}/`, { triggerId: `trigger-${++triggers}`, ...body }, headers);
}

it('opens a form by a command and answers its entries with errors, an update, and the end', async () => {
  await start();
  const client = await connect();
  const { result } = await client.method('login', withPassword('demo'));
  const event = `${result.id}/uiInteraction`;
  // Subscribed before the command runs, as the form is announced on this stream.
  await client.subscribe('stream-notify-user', event);
  await act('demo', 'POST commands.run', { command: 'form', roomId: rid, params: '', triggerId: 'opening' });
  const [opened] = (await client.find(({ fields }) => fields?.eventName === event)).fields.args;
  expect(opened).toMatchObject({ type: 'modal.open', triggerId: 'opening', appId: 'sample-desk' });

  const interact = await interactAs('demo');
  const { id } = opened.view;
  // The entries go into block b and replace the purpose there. A count lands beside the '1' of
  // block a, and the tests expect the one from b to hold.
  const submit = (entries: Record<string, string>) =>
    interact({
      type: 'viewSubmit',
      viewId: id,
      payload: {
        view: {
          id,
          state: { a: { returnBy: '2999-01-01', count: '1' }, b: { purpose: '拍照', ...entries } },
        },
      },
    });
  const refused = await submit({ purpose: ' ', count: '99' });
  expect(refused).toMatchObject({
    status: 422,
    body: { type: 'errors', viewId: id, errors: { purpose: expect.any(String), count: expect.any(String) } },
  });
  // Three without an approver bring the form back under the same id; the same with an approver
  // ends it and posts to the room.
  expect((await submit({ count: '3' })).body).toMatchObject({ type: 'modal.update', view: { id } });
  expect((await submit({ count: '3', approver: 'hejing' })).body.type).toBe('modal.close');
  expect((await latest()).msg).toContain('林晓舟借了 3 台晨雾灯');

  // The form was opened for demo, so its id alone gets another user nowhere.
  const outsider = await interactAs('admin');
  const foreign = await outsider({ type: 'viewSubmit', viewId: id, payload: {} });
  expect(foreign.body.errorType).toBe('error-room-not-found');
});

it('counts what is chosen in a message, and opens forms from it', async () => {
  await start();
  const interact = await interactAs('demo');
  const choose = (actionId: string, value: unknown) =>
    interact({
      type: 'blockAction',
      actionId,
      payload: { value },
      container: { type: 'message', id: notice },
    });
  // An app without an answer gives an empty body; what it did shows in the thread of the message.
  expect(await choose('topics', ['light', 'price'])).toMatchObject({ status: 200, body: '' });
  expect(await latest()).toMatchObject({ msg: expect.stringMatching(/光线、价格（第 1 次/), tmid: notice });
  // The count runs over different actions: topics was the first, thanks is the second.
  await choose('thanks', 'thanks');
  expect((await latest()).msg).toContain('第 2 次');
  expect((await choose('borrow', 'borrow')).body).toMatchObject({
    type: 'modal.open',
    view: { blocks: expect.any(Array) },
  });
  expect((await choose('unknown', '')).status).toBe(400);
  // The escaped slash stays within one part of the path, and no app has such an id.
  expect((await interact({ type: 'viewClosed' }, 'a%2Fb')).status).toBe(404);
});

it('previews what a command would send, and sends the chosen one', async () => {
  await start();
  const asked = { command: 'pic', roomId: rid, params: '日出' };
  const { headers } = await signIn('demo');
  const { body } = await call(`GET commands.preview?${new URLSearchParams(asked)}`, undefined, headers);
  const [item] = body.preview.items;
  expect(item).toMatchObject({ id: 'hills', type: 'image' });
  // The picture loads without the headers of a signed-in user.
  expect((await call(`GET ${new URL(item.value).pathname}`)).headers['content-type']).toBe('image/png');
  // The chosen item goes back whole, together with the command it came from.
  await act('demo', 'POST commands.preview', { ...asked, previewItem: item });
  expect(await latest()).toMatchObject({ u: { username: 'demo' }, attachments: [{ title: '山顶日出.png' }] });
});
