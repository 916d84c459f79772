/*
 * Checks what the forms for channels and discussions send, by filling in fields and pressing the
 * button they place in the navigation header. A small helper renders a form with a fake navigation
 * object and returns a function that submits it. That function yields the data of the dispatched
 * action, or undefined while the form offers no button. The real store is used, with its dispatch
 * spied on.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentType, ReactNode } from 'react';
import { Provider } from 'react-redux';

import { store } from '@/store';

import { CreateChannelView } from './CreateChannelView';
import { CreateDiscussionView } from './CreateDiscussionView';

jest.mock('@/sync/context', () => ({ getContext: () => undefined }));

// The searches for rooms and people stay out of it.
jest.useFakeTimers();
/**
 * The spy still passes actions on to the store; only the submission is held back, further down.
 */
const dispatch = jest.spyOn(store, 'dispatch');

/** Opens a form with its header's button below it. */
function open(Form: ComponentType<any>, params?: object) {
  // The spy is shared by the tests, so calls left by an earlier one are cleared first.
  dispatch.mockClear();
  let headerRight: (() => ReactNode) | undefined;
  // A form may set its header repeatedly; the latest button replaces the one before.
  const setOptions = (options: { headerRight: () => ReactNode }) => void ({ headerRight } = options);
  render(
    <Provider store={store}>
      <Form navigation={{ setOptions }} route={{ params }} />
    </Provider>,
  );
  return () => {
    const button = headerRight?.() as any;
    if (!button) return undefined;
    // Just the next action is returned unhandled, so that submitting starts no request.
    dispatch.mockImplementationOnce((action) => action);
    act(() => button.props.children.props.onPress());
    return (dispatch.mock.calls.at(-1)![0] as unknown as { data: object }).data;
  };
}

const type = (id: string, text: string) => fireEvent.changeText(screen.getByTestId(id), text);
const turn = (id: string, value: boolean) =>
  fireEvent(screen.getByTestId(`create-channel-${id}`), 'valueChange', value);

test('a channel begins as a place to announce; its name must show something', () => {
  const submit = open(CreateChannelView, { teamId: 't' });
  type('create-channel-name', '  ');
  expect(submit()).toBeUndefined();
  type('create-channel-name', '公告 ');
  // The name is sent as typed, with its trailing space; blankness only decides whether there is a
  // button.
  expect(submit()).toEqual({
    name: '公告 ',
    users: [],
    type: false,
    readOnly: true,
    broadcast: true,
    encrypted: false,
    isTeam: false,
    teamId: 't',
  });
});

test('in a team that broadcasts only owners write', () => {
  const submit = open(CreateChannelView, { isTeam: true });
  type('create-channel-name', '门店');
  expect(submit()).toMatchObject({ isTeam: true, readOnly: false, broadcast: false });
  turn('broadcast', true);
  expect(screen.getByTestId('create-channel-readonly')).toHaveProp('disabled', true);
  // Read-only began as false, was set along with broadcast, and stays true after broadcast is
  // turned off again.
  turn('broadcast', false);
  expect(submit()).toMatchObject({ readOnly: true, broadcast: false });
});

test('a discussion about a message in a discussion belongs to the room around both', () => {
  // The expected parent is "outer", the `prid`, and not the `rid` of the discussion itself.
  const channel = { rid: 'inner', prid: 'outer', t: 'p', fname: '日出曲线' };
  // The leading link with a blank label must not end up in the suggested name.
  const msg = '[ ](https://a.example/group/x?msg=m0) 要不要让用户自己调';
  const submit = open(CreateDiscussionView, { channel, message: { id: 'm1', msg } });
  expect(screen.getByTestId('create-discussion-parent')).toBeDisabled();
  expect(submit()).toEqual({
    prid: 'outer',
    pmid: 'm1',
    t_name: '要不要让用户自己调',
    reply: '',
    users: [],
  });
  type('multi-select-discussion-name', ' ');
  expect(submit()).toBeUndefined();
});
