/*
 * Renders the real screens on the real store with a mocked client, then checks what they send
 * after the data has changed elsewhere. Both tests share the store, the client and the context.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';

import { getDatabase } from '@/database';
import { store } from '@/store';
import { setUser } from '@/store/actions/login';
import { addSettings } from '@/store/actions/settings';
import { setContext } from '@/sync/context';

import { StatusView } from './StatusView';
import { UserInfoView } from './UserInfoView';

// What another device has changed is not to be undone by a form of this one, which sends more than the user has changed.

const client = {
  getUserInfo: jest.fn(),
  saveUserProfile: jest.fn(async () => ({ user: {} })),
  setUserStatus: jest.fn(async () => ({})),
};
const server = 'https://chat.example';
// Saving a status does nothing without a context, so it has to be there before a screen is used.
// The cast allows a client with just the methods needed here.
setContext({ server, database: getDatabase(server), client } as never);

const navigation: any = { setOptions: jest.fn(), goBack: jest.fn() };

function open(Screen: ComponentType<any>) {
  render(
    <Provider store={store}>
      <Screen navigation={navigation} />
    </Provider>,
  );
}

test('a new name leaves the company and title as they are by now', async () => {
  // Without this setting the name field is read-only and the simulated typing would be ignored.
  store.dispatch(addSettings({ Accounts_AllowRealNameChange: true }));
  const customFields = { company: '旧公司', title: '经理' };
  store.dispatch(setUser({ id: 'u1', username: 'demo', name: '小舟', customFields }));
  // The server already has a newer company and title than the store. The save must carry these
  // together with the name typed here.
  client.getUserInfo.mockResolvedValue({
    user: { _id: 'u1', name: '小舟', customFields: { company: '新公司', title: '总监' } },
  });
  open(UserInfoView);
  fireEvent.changeText(screen.getByTestId('profile-view-name'), '林小舟');
  fireEvent.press(screen.getByTestId('profile-view-submit'));
  await waitFor(() =>
    expect(client.saveUserProfile.mock.calls).toEqual([
      [{ name: '林小舟' }, { company: '新公司', title: '总监' }],
    ]),
  );
  await waitFor(() => expect(screen.getByTestId('profile-view-company')).toHaveDisplayValue('新公司'));
});

test('the words beside a status follow what was written elsewhere, until the user writes others', async () => {
  store.dispatch(setUser({ id: 'u1', status: 'online', statusText: '开会' }));
  open(StatusView);
  const field = screen.getByTestId('status-view-input');
  act(() => void store.dispatch(setUser({ statusText: '出差' })));
  expect(field).toHaveDisplayValue('出差');
  // The asynchronous `act` lets the queued request run before the mock is checked.
  await act(async () => fireEvent.press(screen.getByTestId('status-view-busy')));
  expect(client.setUserStatus).toHaveBeenLastCalledWith('busy', '出差');

  // Once something is typed, the store's newer words no longer replace it, and the next status is
  // sent with the typed ones.
  fireEvent.changeText(field, '午休');
  act(() => void store.dispatch(setUser({ statusText: '回来了' })));
  expect(field).toHaveDisplayValue('午休');
  await act(async () => fireEvent.press(screen.getByTestId('status-view-away')));
  expect(client.setUserStatus).toHaveBeenLastCalledWith('away', '午休');
});
